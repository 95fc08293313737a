import type { PageQuery, QueryValue } from '@/platform/pages'
import type { SignInReply } from '@/store/session'
import { server } from '@/common/server'
import { navigateTo } from '@/platform/pages'

/** The user server's id of somebody who has been here before. Links from the web site spell out that there is none. */
export function knownId(userId: QueryValue) {
  return userId && userId !== 'null' && userId !== 'undefined' ? userId : undefined
}

/** What a binding page says of the learner: who they are, or what is known of a new one. */
export function learnerOf({ userId, nickname, headimgurl }: PageQuery) {
  return knownId(userId) ? { userId } : { nickname, face: headimgurl }
}

interface LookUp { userLoginInfo?: { phone?: string, userid?: number | string | null }, needBindPhone?: number }

/**
 * Signs a WeChat user in. One who has no phone number here yet goes on to the page that binds one, which takes over
 * what is in `carried`.
 */
export async function signInAsWeChatUser(user: { unionid: string, openid: string }, carried: Record<string, QueryValue>, appKey?: string) {
  const { userLoginInfo, needBindPhone } = await server.preWxLogin<LookUp>({ unionid: user.unionid })
  const { phone, userid } = userLoginInfo ?? {}
  if (needBindPhone !== 1)
    return server.wxLogin<SignInReply>({ ...user, phone, userId: knownId(userid), appKey, isOverseas: false, isNeedBindPhone: false })
  navigateTo('/pages/login/login-phone', { ...carried, ...user, userId: userid })
}
