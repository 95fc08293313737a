import type { Phone } from './index'
import { Buffer } from 'node:buffer'
import { Refusal } from './refusal'

/**
 * Where the app's servers stand: at an address kept for examples. It has no name, so browsers load nothing from it by http
 * either, as phones load nothing by http from anywhere.
 */
export const servers = 'https://203.0.113.5'

interface Ask { url: string, method?: string, headers?: Record<string, string>, body?: Buffer }
export interface Reply { status: number, headers: Record<string, string>, body: Buffer }

/** The phone's own client needs nobody's leave, and goes nowhere by http. The sample servers play all servers. */
export async function ask(phone: Phone, { url, method = 'GET', headers = {}, body }: Ask): Promise<Reply> {
  const unreachable = new Refusal(`Unable to resolve host of ${url}`, 'UnknownHostException')
  if (phone.isOffline || !url.startsWith(`${servers}/`))
    throw unreachable
  phone.sent.push({ url, body: body?.toString() })
  const reply = await phone.server?.(new URL(url), headers) ?? await askSamples(phone, { url, method, headers, body })
  // whoever goes offline meanwhile gets nothing
  if (phone.isOffline)
    throw unreachable
  // both systems unpack by themselves
  const { 'content-encoding': _, 'content-length': __, ...rest } = reply.headers
  return { ...reply, headers: rest }
}

async function askSamples({ page }: Phone, { url, method, headers, body }: Ask): Promise<Reply> {
  const reply = await page.request.fetch(url.slice(servers.length), { method, headers: { ...headers, host: new URL(servers).host }, data: body, timeout: 0 })
  return { status: reply.status(), headers: reply.headers(), body: await reply.body() }
}

interface FormEntry { type: 'string' | 'base64File', key: string, value: string, fileName?: string, contentType?: string }

/** `writeFormDataRequestBody` in CapacitorHttpUrlConnection.java, `getRequestDataFromFormData` in CapacitorUrlRequest.swift. */
function writeForm(entries: FormEntry[], type: string) {
  const boundary = `--${/boundary=(.+)/.exec(type)![1]}`
  const parts = entries.flatMap(({ type, key, value, fileName, contentType }) => type === 'string'
    ? [`${boundary}\r\nContent-Disposition: form-data; name="${key}"\r\n\r\n${value}\r\n`]
    : [`${boundary}\r\nContent-Disposition: form-data; name="${key}"; filename="${fileName}"\r\nContent-Type: ${contentType}\r\nContent-Transfer-Encoding: binary\r\n\r\n`, Buffer.from(value, 'base64'), '\r\n'])
  return Buffer.concat([...parts, `${boundary}--\r\n`].map(part => Buffer.from(part as string)))
}

interface PluginRequest { url: string, method?: string, headers?: Record<string, string>, data?: any, dataType?: string, responseType?: string }

/** What asks `CapacitorHttp`, and the page's own POST requests: `request` in HttpRequestHandler.java and HttpRequestHandler.swift. */
export async function request(phone: Phone, { url, method = 'GET', headers = {}, data, dataType, responseType }: PluginRequest) {
  const type = headers['content-type'] ?? headers['Content-Type'] ?? ''
  // neither system sends what has no type
  const body = !type || data === undefined || data === null || method === 'GET'
    ? undefined
    : dataType === 'formData' ? writeForm(data, type) : Buffer.from(typeof data === 'string' ? data : JSON.stringify(data), dataType === 'file' ? 'base64' : 'utf8')
  const reply = await ask(phone, { url, method, headers, body })
  // Android keeps the capitals that servers write, `lowerCaseHeaderDictionary` does not
  const named = Object.entries(reply.headers).map(([name, value]) => [phone.os === 'android' ? name.replace(/\b[a-z]/g, letter => letter.toUpperCase()) : name, value])
  return { status: reply.status, headers: Object.fromEntries(named), url, data: read(phone, reply, responseType) }
}

/** `readData` in HttpRequestHandler.java, `buildResponse` in HttpRequestHandler.swift. */
function read({ os }: Phone, { headers, body, status }: Reply, responseType = '') {
  if (headers['content-type']?.includes('application/json')) {
    try {
      return JSON.parse(body.toString())
    }
    catch {
      // `parseJSON` gives back what is none, `tryParseJson` the text of an error
      return os === 'android' ? body.toString() : 'The data couldn’t be read because it isn’t in the correct format.'
    }
  }
  // Android reads what comes with an error as a text
  if (['arraybuffer', 'blob'].includes(responseType) && (os === 'ios' || status < 400))
    return os === 'android' ? body.toString('base64').replace(/.{76}/g, '$&\n') : body.toString('base64')
  return body.toString()
}

/**
 * The page's GET requests leave through a place of the app's own: `handleCapacitorHttpRequest` in WebViewLocalServer.java and
 * WebViewAssetHandler.swift.
 */
export async function passOn(phone: Phone, { url, ...rest }: Ask): Promise<Reply> {
  const query = new URL(url).search
  if (phone.os === 'ios') {
    // a plus sign stays one there, and before iOS 17 an address with a blank or Chinese words is none
    const target = decodeURIComponent(/[?&]u=([^&]*)/.exec(query)![1]!)
    if (/[ \u0080-\uFFFF]/.test(target))
      throw new Refusal('unsupported URL')
    return ask(phone, { url: target, ...rest })
  }
  // Android's web view does not tell what a request carries
  const reply = await ask(phone, { url: new URLSearchParams(query).get('u')!, ...rest, body: undefined })
  // it takes the reply for the whole file, and looks for the wanted range in it (Chromium's android_stream_reader_url_loader.cc)
  const start = Number(/bytes=(\d+)/.exec(rest.headers?.range ?? '')?.[1] ?? 0)
  if (start && start >= reply.body.length)
    throw new Refusal('the range is not there')
  return { ...reply, body: reply.body.subarray(start) }
}
