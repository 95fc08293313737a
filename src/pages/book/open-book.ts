import type { Book } from './operations'
import { ask } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { hasMemberContent, hasMemberPrice } from '@/store/account/membership'

/** Opens the reader, or tells for whose members the book is. A card opens those of the 秘典 members, too: the app sells no other membership. */
export async function openBook({ bookId, vipType, bookShelf }: Pick<Book, 'bookId' | 'vipType' | 'bookShelf'>) {
  const missing = Number(vipType) === 2 && !hasMemberContent()
    ? { card: 0, name: '秘典' }
    : Number(vipType) === 1 && !hasMemberPrice() ? { card: 1, name: '青穹' } : undefined
  if (!missing)
    return navigateTo('/pages/book/read', { bookId, bookShelf })
  if (await ask({ message: `该电子书仅限${missing.name}会员阅读喔！`, cancel: '暂不加入', confirm: '立即开通', isFirm: false }))
    navigateTo('/pages/my/account-balance/recruit', { current: missing.card })
}
