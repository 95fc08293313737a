import type { Endpoints } from './server.ts'
import { createHash } from 'node:crypto'
import app from '../package.json' with { type: 'json' }
import { profileOf } from './profile.ts'
import { findLearner, Refusal } from './server.ts'

/** Always lets in, beside the code that was sent last. */
const usualCode = '246810'
const codes = new Map<string, string>()

/** The phone numbers behind the accounts of WeChat and Apple that are known here. */
const phones = new Map([['known', '13800000001']])

export function checkCode(phone: string, code: string) {
  if (code !== usualCode && code !== codes.get(phone))
    throw new Refusal(1001, '验证码不正确，请重新输入')
  codes.delete(phone)
}

/** An account belongs to a phone number, so whoever signs in again finds what they did. */
function accountOf(phone: string) {
  return findLearner(`token-${phone.replace(/\D/g, '')}`)
}

/** Whoever has no account gets one. */
export function register(phone: string, about: Record<string, unknown> = {}) {
  const learner = accountOf(phone)
  if (!learner.profile)
    Object.assign(profileOf(learner), { phone, alias: `学员${phone.slice(-4)}` }, about)
  return learner
}

function signIn(account: string, about: Record<string, unknown> = {}) {
  const learner = register(account, about)
  const { userId, alias, face, phone } = profileOf(learner)
  return { token: learner.token, userBaseInfo: { userId, alias, face, phone } }
}

/** An account without a phone number goes by a number of its own. */
function numberOf(account: string) {
  return String(createHash('sha256').update(account).digest().readUIntBE(0, 6))
}

/** What is known of an outside account before it signs in. */
function lookUp(account: string) {
  const phone = phones.get(account)
  return {
    userLoginInfo: { phone: phone ?? '', userid: phone ? profileOf(accountOf(phone)).userId : null },
    needBindPhone: phone ? 0 : 1,
  }
}

/** Signs an outside account in, and binds a phone number to it when it brings one. */
function signInAs(account: string, { phone, code, isNeedBindPhone, isOverseas, nickname, name, face }: any) {
  if (isNeedBindPhone) {
    if (!isOverseas)
      checkCode(phone, code)
    phones.set(account, phone)
  }
  // an Apple account needs no phone number
  const known = phones.get(account)
  return signIn(known ?? numberOf(account), { phone: known ?? '', ...nickname && { alias: nickname }, ...face && { face }, ...name && { name } })
}

export default {
  '/api/login/code': ({ phone }) => {
    const code = String(Math.floor(Math.random() * 1e6)).padStart(6, '0')
    codes.set(phone, code)
    console.info(`sample: 发给 ${phone} 的验证码是 ${code}`)
  },
  '/api/login/appLogin': ({ phone, code }) => {
    checkCode(phone, code)
    return signIn(phone)
  },

  '/api/login/preWxLogin': ({ unionid }) => lookUp(unionid),
  '/api/login/wxLogin': params => signInAs(params.unionid, params),
  // the code of a web authorisation carries who gave it
  '/api/login/getUserInfoByWxH5': ({ code }) => {
    const [user] = code.split('.')
    return JSON.stringify({ openid: `openid-${user}`, unionid: user, nickname: '微信学员', headimgurl: '' })
  },

  // the button to sign in with Apple shows in this very version
  '/api/login/appleLoginVersion': () => Number(app.version.replaceAll('.', '')),
  '/api/login/appleLoginPre': ({ appleUid }) => lookUp(appleUid),
  '/api/login/appleLogin': params => signInAs(params.appleUid, params),
} satisfies Endpoints
