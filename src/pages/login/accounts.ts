import type { PageQuery, QueryValue } from '@/platform/pages'
import { server } from '@/common/server'
import { navigateTo } from '@/platform/pages'
import { store } from '@/store'

/** The user server's id of a returning learner. In links from the web site, a missing id is the text "null" or "undefined". */
export function knownId(userId: QueryValue) {
  return userId && userId !== 'null' && userId !== 'undefined' ? userId : undefined
}

/** The fields that are sent along when a phone is bound: the learner's id, or name and picture of a new learner. */
export function bindingOf({ openid, userId, nickname, headimgurl }: PageQuery) {
  const learner = knownId(userId) ? { userId } : { nickname, face: headimgurl }
  return { ...learner, openid, appKey: store.vuex_appkey, isOverseas: false, isNeedBindPhone: true }
}

/**
 * Signs in a WeChat user. If they have no phone number yet, opens the page that binds one, and passes `carried`
 * on to it.
 */
export async function signInAsWeChatUser(user: { unionid: string, openid: string }, carried: Record<string, QueryValue>, appKey?: string) {
  const { userLoginInfo, needBindPhone } = await server.preWxLogin({ unionid: user.unionid })
  const { phone, userid } = userLoginInfo ?? {}
  if (needBindPhone !== 1)
    return server.wxLogin({ ...user, phone, userId: knownId(userid), appKey, isOverseas: false, isNeedBindPhone: false })
  navigateTo('/pages/login/login-phone', { ...carried, ...user, userId: userid })
}
