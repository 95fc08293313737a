/*
 * Answers two requests about the comments a learner has written: a paged list, and a single
 * comment with its reply. Both go through commentsOf, which turns away whoever has no token, takes
 * the learner's comments and joins to each the title, picture and author of what it was written
 * on. These are looked up in the articles, albums, secrets and courses at every request, and
 * nothing is stored here.
 */
import type { Endpoints, Learner } from './server.ts'
import { albums } from './albums.ts'
import { articles } from './articles.ts'
import { ownComments } from './comments.ts'
import { courses } from './courses.ts'
import { secrets } from './secrets-written.ts'
import { paged, Refusal } from './server.ts'

/**
 * Only the type is certain. The rest is optional because a lookup that finds nothing still gives
 * an object, so a comment keeps its row when its article or course can't be found.
 */
interface Commented { type: number, title?: string, photo?: string, authorname?: string }

/** What a comment was written on, by the kind of its place. */
const contents: Record<string, (id: number) => Commented> = {
  // The empty object stands in for an article that isn't found, since taking fields out of
  // undefined would throw. Title, photo and author are then undefined and only type 1 is left. The
  // other lookups do the same.
  article(id) {
    const { title, photo, author } = articles.find(article => article.id === id) ?? {}
    return { type: 1, title, photo, authorname: author }
  },
  // The id is that of an episode, not of an album. The album that holds the episode is found first
  // and gives the photo and the anchor; the title comes from the episode itself, through a second
  // search within that album.
  audio(id) {
    const { photo, anchor, episodes } = albums.find(({ episodes }) => episodes.some(episode => episode.id === id)) ?? {}
    return { type: 2, title: episodes?.find(episode => episode.id === id)?.title, photo, authorname: anchor }
  },
  // Gives no photo, so the row of a secret has that field only if the comment brought one itself.
  secret(id) {
    const { title, teacher } = secrets.find(secret => secret.id === id) ?? {}
    return { type: 11, title, authorname: teacher }
  },
  // Serves two ways in: places of the kind "course", and comments of any kind that carry a
  // courseId.
  course(id) {
    const { title, photo, teacher } = courses.find(course => course.id === id) ?? {}
    return { type: 5, title, photo, authorname: teacher }
  },
}

/**
 * Builds new row objects on each call, so the callers can leave out fields without touching the
 * learner's comments.
 */
function commentsOf(learner: Learner) {
  // Has to come before the comments are read, and covers both requests, since neither checks the
  // token itself.
  if (!learner.token)
    throw new Refusal(527, '请先登录')
  // A comment without a courseId gets 0, which is falsy, so the choice below falls back to the
  // kind of its place. The place itself is taken out of the row and goes on only as conId.
  return ownComments(learner).map(({ place, courseId = 0, ...comment }) => {
    // "article-12" becomes the kind "article" and the conId "12", which stays a string in the row.
    // The cast only tells the compiler that there are two parts; nothing checks it at run time,
    // and anything after a second hyphen would be dropped.
    const [kind, conId] = place.split('-') as [string, string]
    // The course goes before the kind: a comment at "audio-12" with courseId 3 is shown with the
    // title and teacher of course 3 and type 5, though its conId is still "12". Without a courseId
    // the kind must be a key of contents, or the call throws, so a new kind of place needs an
    // entry there too.
    const content = courseId ? contents.course!(Number(courseId)) : contents[kind]!(Number(conId))
    // The order of the spreads matters: what was looked up replaces fields of the same name in the
    // comment, even with undefined when nothing was found. The count is 1 or 0 because a comment
    // holds a single reply, and an empty one counts as none.
    return { ...comment, ...content, conId, courseId, replyCount: comment.reply ? 1 : 0 }
  })
}

/**
 * The check with satisfies types the parameters of each handler from Endpoints, which is why they
 * carry no annotations of their own.
 */
export default {
  '/api/comment/getMyCourseCommentList': (page, learner) => {
    // The page is cut after the joining, so every comment of the learner is looked up even when
    // few are shown. Whatever paged returns besides the records is passed on unchanged.
    const { records, ...counts } = paged(commentsOf(learner), page)
    // The text of the reply is left out of the list. The row still has replyCount to tell that
    // there is one, and the request below brings it by commentId.
    return { ...counts, records: records.map(({ reply, ...row }) => row) }
  },
  '/api/comment/getMyCommentReply': ({ commentId }, learner) => {
    // Searches only the learner's own comments, so the id of somebody else's is answered as if it
    // didn't exist. The comparison is strict: an id sent as a string doesn't match a number.
    const comment = commentsOf(learner).find(comment => comment.commentId === commentId)
    if (!comment)
      throw new Refusal(1001, '这条留言已经不在了')
    // Unlike a row of the list, this one keeps its reply, next to the same joined fields.
    return comment
  },
} satisfies Endpoints
