import type { ApiReply } from './reply'
import type { OpenPage } from '@/platform/pages'
import { showWaiting, toast } from '@/platform/dialogs'
import { HttpFailure, request } from '@/platform/http'
import { getCurrentPages, redirectTo } from '@/platform/pages'
import { aes_encrypt } from './cipher'
import { endSession } from './http.interceptor'
import { isCode, ReplyCode } from './reply'
import { session } from './session'

// Pages with a video player ask their servers past the catalogue: with identifiers as they are, and answering
// reply codes in their own way.

interface DirectOptions {
  /** The course whose contents are asked for. Where it is not bought, its sales page opens; other replies name the course. */
  courseId?: number | string
  /** The page has its own way to show that nothing came, so only what the learner has to act on is said. */
  isQuiet?: boolean
}

/** Does what a reply code asks of the page that called. */
function httpCode(page: OpenPage | undefined, { code, msg, data }: ApiReply<any>, { courseId, isQuiet }: DirectOptions) {
  if (isCode(ReplyCode.sessionEnded, code)) {
    // time to read why
    endSession(msg, 1000)
  }
  else if (code === ReplyCode.appKeyVoid) {
    session.$uStore('vuex_appkey', '')
  }
  else if (courseId !== undefined ? isCode(ReplyCode.courseNotBought, code) : code === 551) {
    // the learner may have gone elsewhere meanwhile
    if (page !== getCurrentPages().at(-1))
      return
    toast(msg)
    const course = courseId ?? (data?.courseId && aes_encrypt(data.courseId))
    if (course)
      redirectTo('/pages/my/account-balance/curriculum', { courseId: course, isFooterShow: true })
  }
  else if (isCode(ReplyCode.message, code) || !(isQuiet || isCode(ReplyCode.purseTooLow, code))) {
    toast(msg)
  }
}

/** Posts to a server and gives the reply's data. Any other outcome rejects with the reply, and has been dealt with. */
export async function directPost<Data>(url: string, data: object, options: DirectOptions = {}): Promise<Data> {
  const page = getCurrentPages().at(-1)
  const stopWaiting = showWaiting(800)
  const result = await request({ method: 'POST', url, data }).catch((failure: HttpFailure) => failure).finally(stopWaiting)
  const reply: ApiReply<Data> | undefined = result.data
  if (reply?.code === ReplyCode.success)
    return reply.data
  if (typeof reply?.code === 'number')
    httpCode(page, reply, options)
  else if (!options.isQuiet)
    toast('系统错误')
  throw new HttpFailure(result)
}

/** For what the learner need not hear of: any trouble gives nothing. */
export async function quietPost<Data>(url: string, data: object): Promise<Data | undefined> {
  const reply = await request({ method: 'POST', url, data }).catch(() => undefined)
  return reply?.data?.code === ReplyCode.success ? reply.data.data : undefined
}
