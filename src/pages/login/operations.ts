import type { QueryValue } from '@/platform/pages'
import type { SignInReply } from '@/store/account/session'

/** An outside account that signs in, and the phone that is bound to it. */
interface OutsideSignIn {
  openid?: string
  phone?: string
  code?: string
  userId?: QueryValue
  nickname?: string
  face?: string
  name?: string
  email?: string
  appKey?: string
  isOverseas: boolean
  isNeedBindPhone: boolean
}

/** What is known here of somebody from elsewhere. */
interface KnownLearner { userLoginInfo?: { phone?: string, userid?: number | string | null }, needBindPhone?: number }

interface PhoneSignIn {
  phone: string
  code: string
  deviceId: string
  version: string
  imei: string
  imsi: string
  uuid: string
  model: string
  vendor: string
  osVersion: string
  appKey: string
  isOverseas: boolean
}

declare module '@/common/server' {
  interface Operations {
    loginAppLogin: [PhoneSignIn, SignInReply]
    wxLogin: [OutsideSignIn & { unionid?: string }, SignInReply]
    preWxLogin: [{ unionid: string }, KnownLearner | null]
    /** Gives who WeChat says it is, as a JSON text. */
    getUserInfoByWxH5: [{ code: string, appid?: string }, string]
    appleLogin: [OutsideSignIn & { appleUid?: string }, SignInReply]
    appleLoginPre: [{ appleUid: string }, KnownLearner | null]
    /** The one version of the app that offers to sign in with Apple. */
    appleLoginVersion: [undefined, number | string]
  }
}
