import type { ApiReply } from './reply'
import { toast, waitAfter } from '@/platform/dialogs'
import { HttpFailure, request } from '@/platform/http'
import { redirectTo } from '@/platform/pages'
import { answer } from './http.interceptor'
import { isCode, ReplyCode } from './reply'

// The study pages ask their servers past the catalogue, with identifiers as they are.

/** Does what a reply code asks of a page that shows this course. */
export function httpCode(reply: ApiReply<any>, courseId: number | string) {
  if (!isCode(ReplyCode.courseNotBought, reply.code))
    return answer(reply)
  toast(reply.msg)
  redirectTo('/pages/my/account-balance/curriculum', { courseId, isFooterShow: true })
}

/** Posts to a server and gives the reply's data. Any other outcome rejects, and the learner has been told. */
export async function directPost<Data>(url: string, data: { courseId: number | string, [field: string]: unknown }): Promise<Data> {
  const stopWaiting = waitAfter(800)
  const result = await request({ method: 'POST', url, data }).catch((failure: HttpFailure) => {
    toast('系统错误')
    throw failure
  }).finally(stopWaiting)
  const reply: ApiReply<Data> = result.data
  if (reply.code === ReplyCode.success)
    return reply.data
  httpCode(reply, data.courseId)
  throw new HttpFailure({ ...result, errMsg: `reply code ${reply.code}` })
}
