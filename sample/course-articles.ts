/*
 * Supplies the texts that are read inside courses. They come from two sources: lessons of the type
 * `article`, and an album that takes over existing articles with notes added. Both are brought
 * into the shape of `Reading` and joined when the module loads. `readingOf` then looks a text up
 * by its identifier, while `albumInfo` lists the album alone.
 */
import type { Endpoints, Learner } from './server.ts'
import { articles, dayText } from './articles.ts'
import { courses } from './courses.ts'
import { markOf, setMark } from './marks.ts'
import { picture, Refusal } from './server.ts'

interface Reading {
  id: number
  title: string
  author: string
  content: string
  daysAgo: number
  /** The editors' introduction. */
  digest?: string
  /** A piece to read by. */
  music?: string
}

/** Lessons to read. Their identifiers are the course's followed by their place in it. */
const lessons = courses.flatMap(({ id: courseId, teacher: author, chapters }) => chapters.flatMap(chapter => chapter.lessons)
  .flatMap(({ type, title, content, digest }, index): Reading[] => type === 'article' && content
    ? [{ id: courseId * 1000 + index + 1, title, author, content, digest, daysAgo: 30 + index * 7 }]
    : []))

/** What the editors add to articles that they take into a course. */
const notes: Record<number, Pick<Reading, 'digest' | 'music'>> = {
  4: { digest: '五味药人人会背，方后那段话却常被翻过去。配合第三、第四讲阅读。', music: 'morning-mist' },
  12: { digest: '学完第九讲再来读。请先写下你认为的“一证”，看看会不会改主意。' },
  27: { digest: '下次去看病，可以带上文末那张纸条。' },
}

/** A lesson that gathers articles: further reading for the first course. */
export const readingAlbum = {
  title: '课外读物：方子后面的小字',
  articles: articles.filter(({ author, id }) => author === '周文海' || id === 17)
    .map(({ id, title, author, content, daysAgo }, index): Reading => ({ id: 1901 + index, title, author, content, daysAgo, ...notes[id] })),
}

/**
 * One search covers both sources, so their identifiers must not overlap. The closing article of
 * course 1 is its 13th lesson and becomes 1013, while the album counts from 1901. The entries are
 * the same objects as in the album, which `readingOf` needs for its `includes`.
 */
const courseArticles = [...lessons, ...readingAlbum.articles]

const toRow = ({ id, title, daysAgo }: Reading) => ({ articleid: id, title, publishTimeS: dayText(daysAgo), photo: picture(title, 216, 152) })

export function albumInfo() {
  return { allowcomments: 1, conType: 8, titlePhoto: picture(readingAlbum.title, 750, 308), courseArticles: readingAlbum.articles.map(toRow) }
}

/** An article as its reader shows it. */
export function readingOf(conId: number, learner: Learner) {
  const article = courseArticles.find(({ id }) => id === conId)
  if (!article)
    throw new Refusal(1001, '这篇文章已经不在了')
  const { id, title, author, content, daysAgo, digest, music } = article
  // `digest` and `audioUrl` stay undefined for texts without them. The key for `markOf` has to
  // match the one that `courseCollectV2` sets, or a collected article would show as not collected.
  return {
    title,
    authornames: author,
    publishTimeS: dayText(daysAgo),
    digest: digest && `<p>${digest}</p>`,
    content,
    audioUrl: music && `/sample/media/${music}.mp3`,
    photo: picture(title, 216, 152),
    editornames: '李佳宁',
    proofnames: '韩松',
    copyright: '青穹中医编辑部',
    copyrightNotice: '课程文字供学习参考，不能代替医生的诊断。',
    collectStatus: markOf(learner, `course-${id}`),
    cateDataId: 3,
    albumid: readingAlbum.articles.includes(article) ? 1900 : 0,
  }
}

export default {
  '/api/lectures/courseCollectV2': ({ conId, status }, learner) => setMark(learner, `course-${conId}`, status),
  '/api/lectures/albumContentViewAdd': () => null,
} satisfies Endpoints
