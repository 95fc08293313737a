import { askGuest } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { onShow, switchTab } from '@/platform/pages'
import { store } from '@/store'
import { hasJustJoined } from '@/store/sales/purchases'
import { getUserYearCardRole } from './session'

/** Members pay the member's price, may keep more downloads, and read some books for free. */
export const hasMemberPrice = () => hasJustJoined() || Boolean(store.vuex_userInfo && store.vuex_userInfo.isVip === 1)

/** Members' content is open with the flag, or with a year card that runs. The flag is that of the learner's profile, or of a newer reply. */
export function hasMemberContent(flag = store.vuex_userInfo ? store.vuex_userInfo.isSecretVip : undefined): boolean {
  return flag === 1 || hasJustJoined() || Boolean(store.userYearCard.expirationDate)
}

/** For pages that open more to members: a link may lead there past the home tab, which asks for the year card otherwise. */
export function useYearCard() {
  onShow(() => {
    if (store.token && !store.userYearCard.expirationDate)
      getUserYearCardRole()
  })
}

const toMembership = () => switchTab('/pages/annual-pass/index')

/** Tells who is no member how to become one. */
export async function askToJoin(join = toMembership) {
  if (await ask({ message: '加入年卡会员即可查看\n所有相关内容', confirm: '立即加入', isFirm: false }))
    join()
}

/** For links to what only members can open, unless it `isOpen`: a tap asks guests to sign in, and tells others how to become a member. */
export function askNonMember(tap: Event, join?: typeof toMembership, isOpen = hasMemberContent()) {
  askGuest(tap)
  if (!store.token || isOpen)
    return
  tap.preventDefault()
  askToJoin(join)
}
