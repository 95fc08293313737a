import { fetchRaw } from './fetch-raw'

/** The outcome of a request, successful or not. */
export interface HttpResult {
  /** The reply's body: parsed if it is JSON, otherwise its text; undefined without a reply. */
  data: any
  statusCode: number
  header: Record<string, string>
  errMsg: string
}

export interface HttpRequest {
  method: 'GET' | 'POST'
  url: string
  /** An object is sent as JSON, or as the query of a GET request; a text is sent as it is, and its reply may be no JSON, whatever it is called. */
  data?: object | string
  timeout?: number
}

export const requestTimeout = 30_000

/** Why a transfer failed, as the phone's own HTTP client words it. */
export const transferFailures = {
  aborted: 'request:fail abort statusCode:-1',
  timeout: 'request:fail timeout',
  unreachable: 'request:fail abort statusCode:-1 timeout',
} as const

export class HttpFailure extends Error implements HttpResult {
  data: any
  statusCode: number
  header: Record<string, string>
  errMsg: string

  constructor(result: Partial<HttpResult>) {
    super(result.errMsg ?? 'request:fail')
    this.name = 'HttpFailure'
    this.data = result.data
    this.statusCode = result.statusCode ?? -1
    this.header = result.header ?? {}
    this.errMsg = this.message
  }
}

/** Sends one request. Resolves with any reply, whatever its status; rejects with an `HttpFailure` only when the transfer failed. */
export function request({ method, url, data, timeout = requestTimeout }: HttpRequest): Promise<HttpResult> {
  if (method === 'GET')
    return transfer(data ? `${url}?${toQuery(data)}` : url, { method }, timeout)
  const isText = typeof data === 'string'
  const body = isText ? data : JSON.stringify(data ?? {})
  return transfer(url, { method, body, headers: { 'Content-Type': 'application/json' } }, timeout, isText ? fetchRaw : fetch)
}

/** Sends a picture, in the part named "file", with further fields beside it. */
export function upload(url: string, { file, ...fields }: { file: Blob, [field: string]: unknown }): Promise<HttpResult> {
  const body = new FormData()
  Object.entries(fields).forEach(([name, value]) => body.append(name, String(value)))
  body.append('file', file, `picture.${file.type.split('/')[1]}`)
  // a weak network may carry no more than 10 KB a second
  return transfer(url, { method: 'POST', body }, requestTimeout + file.size / 10)
}

async function transfer(url: string, init: RequestInit, timeout: number, ask: typeof fetchRaw = fetch): Promise<HttpResult> {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(), timeout)
  // a phone's own client cannot be aborted, so stop waiting after the time limit
  const ending = new Promise<never>((_, reject) => abort.signal.addEventListener('abort', reject))
  try {
    const reply = await Promise.race([ask(url, { ...init, signal: abort.signal }), ending])
    return { data: parseJson(await reply.text()), statusCode: reply.status, header: Object.fromEntries(reply.headers), errMsg: 'request:ok' }
  }
  catch (error) {
    const kind = abort.signal.aborted || globalThis.navigator?.onLine === false ? 'timeout' : (error as Error).name === 'AbortError' ? 'aborted' : 'unreachable'
    throw new HttpFailure({ errMsg: transferFailures[kind] })
  }
  finally {
    clearTimeout(timer)
  }
}

function toQuery(data: object | string) {
  return new URLSearchParams(Object.entries(data).filter(([, value]) => value !== undefined && value !== null))
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  }
  catch {
    return text
  }
}
