import type { OpenPage, QueryValue } from '@/platform/pages'
import { server } from '@/common/server'
import { getCurrentPages, navigateTo, redirectTo, useHeld, usePage } from '@/platform/pages'
import { store } from '@/store'

/** Somebody whom WeChat or Apple has just named. */
interface OutsideAccount {
  unionid?: string
  appleUid?: string
  openid?: string
  /** The user server's id of a returning learner. */
  userId?: number | string | null
  nickname?: string
  headimgurl?: string
}

declare module '@/platform/pages' {
  interface PageData {
    /** The WeChat account that is signing in on this page. */
    weChatAccount?: OutsideAccount
    /** The Apple account that is signing in on this page. */
    appleAccount?: OutsideAccount
  }
}

interface WeChatUser { openid: string, unionid: string, nickname: string, headimgurl: string }

/** The person to whom WeChat gave a code. The phone app has an id of its own there, and names it. */
export async function askWeChatUser(given: { code: string, appid?: string }): Promise<WeChatUser | undefined> {
  const text = await server.getUserInfoByWxH5(given)
  try {
    const user: Partial<WeChatUser> | null = JSON.parse(text)
    // a code that WeChat refuses is answered with a reason in the place of a person
    if (user?.unionid)
      return user as WeChatUser
  }
  catch {}
  console.warn('WeChat did not say who this is')
}

/** The user server's id of a returning learner. A missing one may come as the text "null" or "undefined". */
export function knownId(userId: QueryValue) {
  return userId && userId !== 'null' && userId !== 'undefined' ? userId : undefined
}

/** How many sign-in pages lie on top of each other, the open one included. */
export function countSignInPages() {
  const open = getCurrentPages()
  const others = open.filter(({ path }) => !path.startsWith('pages/login/'))
  return open.length - 1 - open.indexOf(others.at(-1)!)
}

/** To whom a phone is to be bound: who has just signed in on a page below. Without anybody the sign-in begins anew. */
export function useAccount(field: 'weChatAccount' | 'appleAccount'): OutsideAccount {
  const { query } = usePage()
  return useHeld(field, () => redirectTo('/pages/login/login', query, countSignInPages())) ?? {}
}

/** The fields that are sent along when a phone is bound: the learner's id, or name and picture of a new learner. */
export function bindingOf({ openid, userId, nickname, headimgurl }: OutsideAccount) {
  const learner = knownId(userId) ? { userId } : { nickname, face: headimgurl }
  return { ...learner, openid, appKey: store.vuex_appkey, isOverseas: false, isNeedBindPhone: true }
}

/**
 * Signs in a WeChat user on `page`. If they have no phone number yet, opens the page that binds one, and passes
 * `carried` on to it.
 */
export async function signInAsWeChatUser(page: OpenPage, { nickname, headimgurl, ...user }: OutsideAccount & { unionid: string }, carried: Record<string, QueryValue>, appKey?: string) {
  const { userLoginInfo, needBindPhone } = await server.preWxLogin({ unionid: user.unionid }) ?? {}
  const { phone, userid } = userLoginInfo ?? {}
  if (needBindPhone !== 1)
    return server.wxLogin({ ...user, phone, userId: knownId(userid), appKey, isOverseas: false, isNeedBindPhone: false })
  page.data.weChatAccount = { ...user, userId: userid, nickname, headimgurl }
  if (page.isVisible)
    navigateTo('/pages/login/login-phone', carried)
}
