import { CapacitorHttp } from '@capacitor/core'
import { readBase64 } from './base64'
import { isIos, isPhoneApp } from './device'

/**
 * Asks a server as `fetch` does, and gives its reply to the byte. On phones, Capacitor hands what `fetch` asks of servers to
 * the phone's own client, which needs nobody's leave, but spoils two kinds of replies on their way: Android's web view takes
 * a part of a file for all of it, and skips once more what lies before the part; an iPhone drops what is called JSON and is none.
 */
export function fetchRaw(address: string, init: RequestInit = {}): Promise<Response> {
  // phones take no address with blanks or Chinese words
  const url = new URL(address, globalThis.location?.href).href
  if (!isPhoneApp)
    return fetch(url, init)
  // what an iPhone's web view asks for at this place of the app's own leaves through the same client
  return isIos ? fetch(`/_capacitor_http_interceptor_?u=${encodeURIComponent(url)}`, init) : askAndroid(url, init)
}

async function askAndroid(url: string, { method = 'GET', headers, body, signal }: RequestInit): Promise<Response> {
  signal?.throwIfAborted()
  const ending = new Promise<never>((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason)))
  const answer = CapacitorHttp.request({ url, method, headers: headers as Record<string, string>, data: body, responseType: 'arraybuffer', readTimeout: 60_000 })
  const { status, data, headers: told } = await Promise.race([answer, ending])
  // a file's name may stand there in Chinese, which no `Response` takes
  const readable = new Headers(Object.entries(told).filter(([, value]) => !/[^\0-\xFF]/.test(value)))
  // what is called JSON comes as what it says, and the text of a failure as it is
  const isText = status >= 400 || readable.get('Content-Type')?.includes('application/json')
  const text = () => typeof data === 'string' ? data : JSON.stringify(data)
  return new Response(isText ? text() : await readBase64(data), { status, headers: readable })
}
