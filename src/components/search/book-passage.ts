import type { Id } from '@/common/contents'
import type { PageTarget } from '@/platform/pages'
import { server } from '@/common/server'
import { navigateTo, topPage } from '@/platform/pages'
import { store } from '@/store'

/** A passage from an e-book, as the search server knows it. */
export interface BookPassage {
  articleName: string
  content: string | null
  bookName: string
  bookId: Id
  articleId: Id
  /** The chapter's. */
  materialId: Id
}

type Place = Pick<BookPassage, 'bookId' | 'articleId' | 'materialId'>

/** The place of a passage in its book. The reader goes to where it finds the words of `search`. */
export function findBookPassage({ bookId, articleId, materialId }: Place, search: string): PageTarget {
  return { to: '/pages/book/read', query: { bookId, articleId, materialId, search } }
}

/** Handles a tap on a passage. The book opens only over the page on which the learner has tapped. */
export async function openBookPassage(passage: Place, search: string) {
  if (!store.token)
    return store.askSignIn()
  const tapped = topPage.value
  // the learner has been told when it does not come
  const book = await server.getBookDesc({ token: store.token, bookId: passage.bookId }).catch(() => undefined)
  if (!book || topPage.value !== tapped)
    return
  const { to, query } = findBookPassage(passage, search)
  navigateTo(to, { ...query, bookShelf: book.bookShelf })
}
