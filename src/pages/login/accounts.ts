import type { QueryValue } from '@/platform/pages'
import { server } from '@/common/server'
import { navigateTo } from '@/platform/pages'
import { signInWithWeChat } from '@/platform/sign-in'
import { store } from '@/store'

/** The user server's id of a returning learner. Some servers write a missing id as the text "null" or "undefined". */
export function knownId(userId: QueryValue) {
  return userId && userId !== 'null' && userId !== 'undefined' ? userId : undefined
}

interface WeChatUser {
  unionid: string
  openid: string
  /** The learner's id here, if they have been here before. */
  userId?: number | string | null
  nickname?: string
  headimgurl?: string
}

/** Who WeChat has just said the learner is. It is never read from an address, which could name anybody. */
let weChatUser: WeChatUser | undefined

/** Binds the learner's WeChat user to an account here. Undefined when they do not sign in to WeChat. */
export async function bindWeChatUser(about: { phone: string, code?: string, name?: string, email?: string }, isOverseas: boolean) {
  // a link may have opened the page, or a reload have emptied the memory
  const user = weChatUser ?? await askWeChat()
  if (!user)
    return
  const { unionid, openid, userId, nickname, headimgurl } = user
  const reply = await server.wxLogin({
    ...about,
    ...knownId(userId) ? { userId } : isOverseas ? {} : { nickname, face: headimgurl },
    unionid,
    openid,
    appKey: store.vuex_appkey,
    isOverseas,
    isNeedBindPhone: true,
  })
  weChatUser = undefined
  return reply
}

async function askWeChat(): Promise<WeChatUser | undefined> {
  const user = await signInWithWeChat()
  if (!user)
    return
  const { userLoginInfo } = await server.preWxLogin({ unionid: user.unionId })
  return weChatUser = { unionid: user.unionId, openid: user.openId, userId: userLoginInfo?.userid }
}

/**
 * Signs in a WeChat user. If they have no phone number yet, opens the page that binds one, and passes `carried`
 * on to it.
 */
export async function signInAsWeChatUser(user: WeChatUser, carried: Record<string, QueryValue>, appKey?: string) {
  const { unionid, openid } = user
  const { userLoginInfo, needBindPhone } = await server.preWxLogin({ unionid })
  const { phone, userid } = userLoginInfo ?? {}
  if (needBindPhone !== 1)
    return server.wxLogin({ unionid, openid, phone, userId: knownId(userid), appKey, isOverseas: false, isNeedBindPhone: false })
  weChatUser = { ...user, userId: userid }
  navigateTo('/pages/login/login-phone', carried)
}
