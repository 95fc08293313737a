import type { Book, BookDescription } from './operations'
import { server } from '@/common/server'
import { mergeTaps } from '@/common/taps'
import { toast } from '@/platform/dialogs'
import { store } from '@/store'

/** Puts a book on the learner's shelf. One that stands there stays. */
export const joinBookShelf = mergeTaps(async (book: Pick<Book, 'bookId' | 'bookShelf'> & Partial<Pick<BookDescription, 'joinShelfCount'>>) => {
  if (book.bookShelf === 1)
    return
  await server.joinBookShelf({ token: store.token, bookId: book.bookId })
  book.bookShelf = 1
  if (book.joinShelfCount !== undefined)
    book.joinShelfCount++
  toast('加入书架成功')
})
