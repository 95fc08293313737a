/** What came of a request, success or not. */
export interface HttpResult {
  /** The reply's body: parsed when it is JSON, else its text; undefined when no reply came. */
  data: any
  statusCode: number
  header: Record<string, string>
  errMsg: string
}

export interface HttpRequest {
  method: 'GET' | 'POST'
  url: string
  /** A record goes out as JSON, or as the query of a GET; a text goes out as it is. */
  data?: object | string
  timeout?: number
}

export const requestTimeout = 30_000

/** The ways in which a transfer fails, in the words of the phone's own client. */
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

/** Sends one request. Any reply resolves, whatever its status; only a failed transfer rejects, with an `HttpFailure`. */
export function request({ method, url, data, timeout = requestTimeout }: HttpRequest): Promise<HttpResult> {
  if (method === 'GET')
    return transfer(data ? `${url}?${toQuery(data)}` : url, { method }, timeout)
  const body = typeof data === 'string' ? data : JSON.stringify(data ?? {})
  return transfer(url, { method, body, headers: { 'Content-Type': 'application/json' } }, timeout)
}

/** Sends a picture, in the part named "file", with further fields beside it. */
export function upload(url: string, { file, ...fields }: { file: Blob, [field: string]: unknown }): Promise<HttpResult> {
  const body = new FormData()
  Object.entries(fields).forEach(([name, value]) => body.append(name, String(value)))
  body.append('file', file, `picture.${file.type.split('/')[1]}`)
  return transfer(url, { method: 'POST', body }, 60_000)
}

async function transfer(url: string, init: RequestInit, timeout: number): Promise<HttpResult> {
  const abort = new AbortController()
  const timer = setTimeout(() => abort.abort(new DOMException('', 'TimeoutError')), timeout)
  // a phone's own client cannot be stopped, so the wait for it ends by itself
  const ending = new Promise<never>((_, reject) => abort.signal.addEventListener('abort', () => reject(abort.signal.reason)))
  try {
    const reply = await Promise.race([fetch(url, { ...init, signal: abort.signal }), ending])
    return { data: parseJson(await reply.text()), statusCode: reply.status, header: Object.fromEntries(reply.headers), errMsg: 'request:ok' }
  }
  catch (error) {
    const { name } = error as Error
    const kind = name === 'TimeoutError' || globalThis.navigator?.onLine === false ? 'timeout' : name === 'AbortError' ? 'aborted' : 'unreachable'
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
