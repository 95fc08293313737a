import type { Route } from '@playwright/test'
import type { Phone } from './index'
import { Buffer } from 'node:buffer'
import { existsSync, readFileSync } from 'node:fs'
import { extname } from 'node:path'
import { test } from '@playwright/test'
import settings from '../../capacitor.config'
import { writePolicy } from '../../tools/settings.mjs'
import { ask, passOn, servers } from './http'

/** Android's address for the app. An iPhone's is `capacitor://localhost`, which other browsers don't know. */
export const origin = 'https://localhost'

/** The page's own address, and servers as the web view itself asks them: `shouldInterceptRequest` in WebViewLocalServer.java, WebViewAssetHandler.swift. */
export async function serve(phone: Phone, route: Route) {
  const asked = route.request()
  const headers = await asked.allHeaders()
  let url = new URL(asked.url())
  // an iPhone's own address isn't http, so what scripts ask of it takes no detour
  if (phone.os === 'ios' && url.searchParams.get('u')?.startsWith(`${origin}/`))
    url = new URL(url.searchParams.get('u')!)
  const call = { url: url.href, method: asked.method(), headers: withoutOwn(headers), body: asked.postDataBuffer() ?? undefined }
  if (asked.resourceType() === 'eventsource')
    return route.fulfill(await listen(call))
  if (url.origin === servers) {
    const reply = await ask(phone, call)
    // without a server's leave the page may show a picture, but not read it
    return route.fulfill({ ...reply, headers: { 'access-control-allow-origin': 'null', ...reply.headers } })
  }
  if (url.pathname.startsWith('/_capacitor_http_interceptor_') && settings.plugins.CapacitorHttp.enabled)
    return route.fulfill(await passOn(phone, call))
  if (url.pathname.startsWith('/_capacitor_file_/'))
    return sendFile(phone, route, decodeURIComponent(url.pathname.slice('/_capacitor_file_/'.length)), headers.range)
  const path = url.pathname.split('/').at(-1)!.includes('.') ? decodeURIComponent(url.pathname) : '/index.html'
  const file = `node_modules/.tested/${new URL(test.info().project.use.baseURL!).port}${path}`
  return route.fulfill(existsSync(file) ? settle(file) : { status: 404 })
}

/** A stream up to its first news. The page asks at once for what follows them. */
async function listen({ url, headers }: { url: string, headers: Record<string, string> }) {
  const own = test.info().project.use.baseURL!
  const reply = await fetch(url.replace(servers, own), { headers })
  let body = 'retry: 50\n'
  for await (const part of reply.body as unknown as AsyncIterable<Uint8Array>) {
    body += Buffer.from(part).toString()
    if (body.includes('data:'))
      break
  }
  return { headers: { 'access-control-allow-origin': 'null', ...Object.fromEntries(reply.headers) }, body: body.replaceAll(own, servers) }
}

/** What belongs to one connection, or to the web view. */
function withoutOwn(headers: Record<string, string>) {
  return Object.fromEntries(Object.entries(headers).filter(([name]) => !/^(?::|host$|origin$|connection$|content-length$|accept-encoding$|cookie$)/.test(name)))
}

/** The tests' build, with the settings by which `npm run phone` tells it where its servers stand, and WeChat how iPhones are reached. */
function settle(path: string) {
  const type = extname(path)
  if (type === '.js')
    return { contentType: 'text/javascript', body: readFileSync(path, 'utf8').replace('VITE_WECHAT_MOBILE_APP_ID:', `VITE_SITE_URL:"${servers}",VITE_WECHAT_UNIVERSAL_LINK:"${servers}/app/",$&`) }
  if (type !== '.html')
    return { path }
  const html = readFileSync(path, 'utf8')
  const policy = writePolicy(html, { courseUrl: servers, wechatSdkUrl: '', payResultScriptUrl: '' }, true)
  return { contentType: 'text/html', body: html.replace(/(Content-Security-Policy" content=")[^"]*/, (_, start) => start + policy) }
}

async function sendFile({ files, os }: Phone, route: Route, name: string, range?: string) {
  const file = files.get(name)
  const type = extname(name)
  // WebViewAssetHandler.swift sends media files without a status, which scripts take for a failure
  if (!file || (os === 'ios' && !range && ['.mp4', '.m4a', '.mp3', '.aac'].includes(type) && ['xhr', 'fetch'].includes(route.request().resourceType())))
    return route.abort()
  const contentType = { '.mp3': 'audio/mpeg', '.mp4': 'video/mp4', '.png': 'image/png' }[type] ?? 'application/octet-stream'
  if (!range)
    return route.fulfill({ body: file, contentType })
  const [start, end = file.length - 1] = range.match(/\d+/g)!.map(Number) as [number, number?]
  return route.fulfill({ status: 206, contentType, body: file.subarray(start, end + 1), headers: { 'Accept-Ranges': 'bytes', 'Content-Range': `bytes ${start}-${end}/${file.length}` } })
}
