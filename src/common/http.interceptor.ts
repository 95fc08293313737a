import type { ApiReply } from './reply'
import type { HttpRequest, HttpResult } from '@/platform/http'
import type { OpenPage } from '@/platform/pages'
import { config } from '@/config'
import { showWaiting, toast } from '@/platform/dialogs'
import { HttpFailure, request, transferFailures } from '@/platform/http'
import { getCurrentPages, navigateTo, redirectTo } from '@/platform/pages'
import { getStorage } from '@/platform/storage'
import { decipher, encipher } from './codec'
import { isCode, ReplyCode } from './reply'
import { session } from './session'

/** How a call fails that was held back because the learner has not agreed to the privacy policy yet. */
export const noConsent = 'request:fail no consent'

const knowledgePaths = [
  '/api/medicineDictionary/getMedicineDictionaryDetail',
  '/api/medicineChinesePatent/getMedicineChinesePatentDetail',
  '/api/medicinePrescription/getMedicinePrescriptionDetail',
  '/api/medicineChineseTraditional/getMedicineChineseTraditionalDetail',
  '/api/medicineDisease/getMedicineDiseaseDetail',
  '/api/medicineAcupoints/getMedicineAcupointsDetail',
  '/api/medicineChineseTraditional/getMCTList',
  '/api/medicinePrescription/getPrescriptionList',
  '/api/medicineAcupoints/getAcupointsList',
]

/** Sends a call to a server and gives its data. Any other outcome rejects with the reply as it came. */
export async function call(method: HttpRequest['method'], url: string, params: object = {}): Promise<unknown> {
  const data = await prepare(url, params)
  const page = getCurrentPages().at(-1)
  const stopWaiting = showWaiting(800)
  try {
    return await unpack(await request({ method, url, data }), page)
  }
  catch (failure) {
    tellTransferFailure(failure as HttpFailure)
    throw failure
  }
  finally {
    stopWaiting()
  }
}

async function prepare(url: string, params: object) {
  // the web site's pages ask nobody for consent, they only show what a link shares
  if (!getStorage('isPrivacy') && !getCurrentPages().at(-1)?.record.isWeb)
    throw new HttpFailure({ errMsg: noConsent })
  const data = { ...params, deviceType: 1 }
  return knowledgePaths.some(path => url.includes(path)) ? encipher(JSON.stringify(data), config.knowledgeKey) : data
}

function tellTransferFailure({ errMsg }: HttpFailure) {
  if (errMsg === transferFailures.timeout)
    toast('网络连接较慢建议检查网络设置')
  else if (errMsg === transferFailures.unreachable)
    toast('服务器开小差了请稍后再试')
}

async function unpack(result: HttpResult, page?: OpenPage): Promise<unknown> {
  const reply = await readEnvelope(result)
  // a plain "no" fails the call, for callers that ask yes or no
  if (reply.code === ReplyCode.success && reply.data !== false)
    return reply.data
  if (reply.code !== ReplyCode.success)
    answer(reply, page)
  throw new HttpFailure({ ...result, errMsg: `reply code ${reply.code}` })
}

async function readEnvelope(result: HttpResult): Promise<ApiReply<any>> {
  if (typeof result.data?.code === 'number')
    return result.data
  try {
    return JSON.parse(await decipher(result.data, config.knowledgeKey))
  }
  catch {
    throw new HttpFailure({ ...result, errMsg: transferFailures.unreachable })
  }
}

/** Does what a reply code asks of the whole app. `page` is the one on which the call was made. */
function answer({ code, msg, data }: ApiReply<any>, page?: OpenPage) {
  if (isCode(ReplyCode.sessionEnded, code)) {
    endSession(msg)
  }
  else if (isCode(ReplyCode.message, code)) {
    toast(msg)
  }
  else if (code === ReplyCode.appKeyVoid) {
    session.$uStore('vuex_appkey', '')
  }
  else if (isCode(ReplyCode.courseNotBought, code)) {
    // the learner may have gone elsewhere meanwhile
    if (page !== getCurrentPages().at(-1))
      return
    toast(msg)
    if (data?.courseId)
      redirectTo('/pages/my/account-balance/curriculum', { courseId: data.courseId })
  }
  else if (code === ReplyCode.appTooOld) {
    redirectTo('/pages/my/integral/error', { msg })
  }
  else if (isCode(ReplyCode.logged, code)) {
    console.warn('reply code', code, msg)
  }
  else if (!isCode(ReplyCode.forPage, code) && session.token) {
    toast(msg || '系统错误')
  }
}

const isSigningIn = () => getCurrentPages().at(-1)?.path === 'pages/login/login'

/** The learner reads why they were signed out. Replies that say it again have nothing to add. */
let isLeaving = false

/** The learner is signed out, told so, and asked to sign in again. */
export function endSession(msg: string, delay = 0) {
  if (isSigningIn() || isLeaving)
    return
  toast(session.token ? msg : '请先登录')
  session.$uStore('vuex_userInfo', '')
  session.$uStore('token', '')
  if (delay) {
    isLeaving = true
    setTimeout(() => {
      isLeaving = false
      isSigningIn() || navigateTo('/pages/login/login')
    }, delay)
  }
  else {
    navigateTo('/pages/login/login')
  }
}
