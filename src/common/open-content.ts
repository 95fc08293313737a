import type { Id } from './contents'
import type { PageTarget, QueryValue } from '@/platform/pages'
import { navigateTo } from '@/platform/pages'
import { writeIdentifier } from './cipher'
import { findKind } from './knowledge-kinds'
import { session } from './session'

type Query = Record<string, QueryValue>

const contentPages = {
  course: (id: Id) => ({ to: '/pages/my/account-balance/curriculum', query: { courseId: id } }),
  /** Needs the `courseId` and the `materialId` of its lesson beside its own id. */
  lesson: (id: Id) => ({ to: '/pages/listening/curriculum/curriulum-detail-video', query: { id, isCollection: true } }),
  article: (id: Id) => ({ to: '/pages/find/article', query: { articleid: writeIdentifier(id), isShare: 0 } }),
  topic: (id: Id) => ({ to: '/pages/find/find-detail-tab', query: { specialId: writeIdentifier(id), isShare: 0 } }),
  audio: (id: Id) => ({ to: '/pages/find/audio-detail', query: { audioId: writeIdentifier(id), isShare: 0 } }),
  album: (id: Id) => ({ to: '/pages/find/audio-album-detail', query: { audioId: writeIdentifier(id), isShare: 0 } }),
} satisfies Record<string, (id: Id) => PageTarget>

type ContentKind = keyof typeof contentPages

/** How lists of articles, topics and audio number what they hold. */
const discoverKinds: Partial<Record<Id, ContentKind>> = { 0: 'article', 4: 'topic', 5: 'audio', 6: 'album', 9: 'course' }

/** The page of a piece of content, by the name of its kind or by the number that lists give it. `more` goes into the query. */
export function findContent(kind: ContentKind | Id, id: Id, more: Query = {}): PageTarget | undefined {
  const name = discoverKinds[kind] ?? kind
  if (!Object.hasOwn(contentPages, name))
    return undefined
  const { to, query } = contentPages[name as ContentKind](id)
  return { to, query: { ...query, ...more } }
}

/** The page of an entry of the knowledge base, by the number of its kind. */
export function findKnowledge(kind: Id, id: Id): PageTarget | undefined {
  const found = findKind(kind)
  if (!found)
    return undefined
  const hidden = writeIdentifier(id)
  return { to: found.page, query: found.hasPlainId ? { id, aes_id: hidden } : { id: hidden } }
}

export function openContent(...content: Parameters<typeof findContent>) {
  const target = findContent(...content)
  return target ? navigateTo(target.to, target.query) : false
}

/** Opens what a link in an article names by its id: another article by one with "_" in it, and a course by any other. */
export function openNamed(id: string) {
  const [name, ...rest] = id.split('_') as [string, ...string[]]
  return rest.length ? openContent('article', name) : openContent('course', id, { isFooterShow: true })
}

/**
 * Opens what a link in a doctor's text names by its id: a course, or, joined by "_", an article with its kind, its book
 * and its chapter. Kind 1 stands by itself, others are read in their book.
 */
export function openContentLink(link: string) {
  const [articleId, kind, bookId, materialId] = link.split('_') as [string, ...string[]]
  if (kind === undefined || kind === '1')
    return openNamed(link)
  if (session.token)
    return navigateTo('/pages/book/read', { bookId, articleId, materialId })
  session.askSignIn()
  return false
}
