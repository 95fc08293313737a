import type { Learner } from './server.ts'
import { countMarks, markOf, setMark } from './marks.ts'
import { profileOf } from './profile.ts'
import { faceOf, Refusal } from './server.ts'

/** What somebody wrote under an article or a lesson. */
export interface Post {
  /** A post without a name is the learner's own. */
  alias?: string
  content: string
  likes: number
  /** What the writer's picture wears. */
  isVIP?: 0 | 1
  isSecretVIP?: 0 | 1
  isShow?: 0 | 1
}

/** The posts of one place as this learner gets to see them. */
export function postsFor<Kind extends Post>(posts: Kind[], place: string, learner: Learner) {
  const own = learner.token ? profileOf(learner) : undefined
  return posts.flatMap((post, index) => {
    const id = `${place}-${index}`
    const author = post.alias ? { alias: post.alias, face: faceOf(post.alias) } : own
    if (!author || learner.deletedPosts?.includes(id))
      return []
    const { alias, face } = author
    return { ...post, id, alias, face, isOwn: author === own, mark: markOf(learner, id), likes: countMarks(learner, id, post.likes) }
  })
}

/** The post that an id ends with. */
function postOf(posts: Post[], id: string) {
  const post = posts[Number(id.split('-').pop())]
  if (!post)
    throw new Refusal(1001, '内容已经不在了')
  return post
}

/** Gives the number of likes that the post has then. */
export function likePost(posts: Post[], id: string, status: number, learner: Learner) {
  const { likes } = postOf(posts, id)
  setMark(learner, id, status)
  return countMarks(learner, id, likes)
}

export function deletePost(posts: Post[], id: string, learner: Learner) {
  if (postOf(posts, id).alias)
    throw new Refusal(1001, '只能删除自己写的')
  learner.deletedPosts = [...learner.deletedPosts ?? [], id]
}
