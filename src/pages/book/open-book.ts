import type { Book } from './operations'
import { ask } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { store } from '@/store'
import { hasMemberPrice } from '@/store/account/membership'

/** Opens the reader, or tells for whose members the book is. */
export async function openBook({ bookId, vipType, bookShelf }: Pick<Book, 'bookId' | 'vipType' | 'bookShelf'>) {
  const { isSecretVip } = store.vuex_userInfo || {}
  const missing = Number(vipType) === 2 && Number(isSecretVip) !== 1
    ? { card: 0, name: '秘典' }
    : Number(vipType) === 1 && !hasMemberPrice() ? { card: 1, name: '青穹' } : undefined
  if (!missing)
    return navigateTo('/pages/book/read', { bookId, bookShelf })
  if (await ask({ message: `该电子书仅限${missing.name}会员阅读喔！`, cancel: '暂不加入', confirm: '立即开通', isFirm: false }))
    navigateTo('/pages/my/account-balance/recruit', { current: missing.card })
}
