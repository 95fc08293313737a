import type { PageQuery, QueryValue } from '@/platform/pages'
import { server } from '@/common/server'
import { navigateTo } from '@/platform/pages'
import { store } from '@/store'

/** The user server's id of somebody who has been here before. Links from the web site spell out that there is none. */
export function knownId(userId: QueryValue) {
  return userId && userId !== 'null' && userId !== 'undefined' ? userId : undefined
}

/** What a page that binds a phone says beside it: who the learner is, or what is known of a new one. */
export function bindingOf({ openid, userId, nickname, headimgurl }: PageQuery) {
  const learner = knownId(userId) ? { userId } : { nickname, face: headimgurl }
  return { ...learner, openid, appKey: store.vuex_appkey, isOverseas: false, isNeedBindPhone: true }
}

/**
 * Signs a WeChat user in. One who has no phone number here yet goes on to the page that binds one, which takes over
 * what is in `carried`.
 */
export async function signInAsWeChatUser(user: { unionid: string, openid: string }, carried: Record<string, QueryValue>, appKey?: string) {
  const { userLoginInfo, needBindPhone } = await server.preWxLogin({ unionid: user.unionid })
  const { phone, userid } = userLoginInfo ?? {}
  if (needBindPhone !== 1)
    return server.wxLogin({ ...user, phone, userId: knownId(userid), appKey, isOverseas: false, isNeedBindPhone: false })
  navigateTo('/pages/login/login-phone', { ...carried, ...user, userId: userid })
}
