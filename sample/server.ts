import type { IncomingMessage, ServerResponse } from 'node:http'
import { createReadStream, existsSync, statSync } from 'node:fs'
import { basename, extname } from 'node:path'
import { pipeline } from 'node:stream'
import { decipher, encipher } from '../src/common/codec.ts'
import { config } from '../src/config.ts'
import { draw } from './drawing.ts'
import { toPixels } from './pixels.ts'

/** What one learner has done while the server runs. Each subject keeps its own fields here. */
export interface Learner {
  token: string
  [field: string]: any
}

/** Gives the data of a reply. `params` is what the app sent, `wish` what the browser asked for at `/sample/faults`, `page` the query of the page that asks, where a browser tells. */
export type Endpoint = (params: any, learner: Learner, wish?: string, page?: URLSearchParams) => unknown

/** The endpoints of one subject, by their path on whichever server they belong to. */
export type Endpoints = Record<string, Endpoint>

/** What answers with something else than a record, by the path below `/sample`. */
export type Streams = Record<string, (url: URL, request: IncomingMessage, response: ServerResponse) => unknown>

/** Thrown by an endpoint to answer with another code than 200. */
export class Refusal extends Error {
  constructor(readonly code: number, msg: string, readonly data: unknown = null) {
    super(msg)
  }
}

/** One page of a list, as the app asks for it. */
export function paged<Row>(rows: readonly Row[], { pageNo = 1, pageSize = 10 }: { pageNo?: number | string, pageSize?: number | string }) {
  const start = (Number(pageNo) - 1) * Number(pageSize)
  return {
    records: rows.slice(start, start + Number(pageSize)),
    total: rows.length,
    pages: Math.ceil(rows.length / Number(pageSize)),
    current: Number(pageNo),
  }
}

/** The address of a picture drawn for this title. With `label`, one side carries that text, or stays quiet for one. */
export function picture(title: string, width = 240, height = 180, label?: string) {
  return `/sample/pictures/${encodeURIComponent(title)}.svg?w=${width}&h=${height}${label === undefined ? '' : `&label=${encodeURIComponent(label)}`}`
}

/** The picture that a learner has chosen. Their name may hold the words of a subject, and is none. */
export const faceOf = (alias: string, side = 96) => picture(`@${alias}`, side, side)

const learners = new Map<string, Learner>()
/** The pictures that they sent. */
const uploads: Buffer[] = []

/** The learner a token belongs to. Without one, a guest whom nobody remembers. */
export function findLearner(token = ''): Learner {
  const learner = learners.get(token) ?? { token }
  if (token)
    learners.set(token, learner)
  return learner
}

/** Plays every server: takes a request below `/sample` and answers in the reply envelope. */
export function createServer(endpoints: Endpoints, streams: Streams = {}) {
  const serve = async (request: IncomingMessage, response: ServerResponse) => {
    const url = new URL(request.url!, 'http://localhost')
    if (url.pathname.startsWith('/pictures/'))
      return sendPicture(url, response)
    if (url.pathname.startsWith('/media/'))
      return sendMedia(url, request, response)
    if (url.pathname.startsWith('/uploads/'))
      return response.setHeader('Content-Type', 'image/png').end(uploads[Number(url.pathname.split('/').pop())])
    if (url.pathname === '/faults')
      return keepFaults(url, response)
    if (url.pathname === '/authorize')
      return authorize(url, request, response)
    if (url.pathname === '/clear-cache')
      return response.setHeader('Clear-Site-Data', '"cache"').end()

    const path = url.pathname.replace(/^\/\w+/, '')
    const fault = readFaults(request)[path.split('/').pop()!]
    if (fault === 'fail')
      return request.destroy()
    if (fault === 'timeout')
      return
    if (fault === 'slow')
      await new Promise(resolve => setTimeout(resolve, 2000))

    if (streams[url.pathname])
      return streams[url.pathname]!(url, request, response)
    if (url.pathname === '/video/playInfo')
      return sendPlayInfo(url, request, response)
    if (url.pathname.startsWith('/store/'))
      return request.headers.accept?.includes('text/html') ? showStore(response) : sendPackage(response)

    const body = await readBody(request)
    const isSecret = Boolean(body) && !body.startsWith('{')
    const params = isSecret ? JSON.parse(await decipher(body, config.knowledgeKey)) : { ...Object.fromEntries(url.searchParams), ...JSON.parse(body || '{}') }
    const reply = Number(fault) ? { code: Number(fault), msg: '示例服务器按要求拒绝了这次请求', data: null } : answer(endpoints[path], params, url.pathname, fault, new URL(request.headers.referer ?? url).searchParams)
    // pictures get the address under which the app reached this server
    const text = JSON.stringify(reply).replace(/(?<=[",])\/sample\//g, `http://${request.headers.host}/sample/`)
    response.setHeader('Content-Type', 'application/json; charset=utf-8')
    response.end(isSecret ? await encipher(text, config.knowledgeKey) : text)
  }
  return (request: IncomingMessage, response: ServerResponse) => void serve(request, response).catch((error) => {
    // a page that is closed takes its requests along
    if (!response.destroyed)
      console.error('sample:', request.url, error)
    response.destroy()
  })
}

function answer(endpoint: Endpoint | undefined, params: any, path: string, wish?: string, page?: URLSearchParams) {
  if (!endpoint) {
    console.info('sample: no content for', path)
    return { code: 200, msg: '', data: params.pageNo ? paged([], params) : null }
  }
  try {
    return { code: 200, msg: '', data: endpoint(params, findLearner(params.token), wish, page) ?? null }
  }
  catch (error) {
    if (error instanceof Refusal)
      return { code: error.code, msg: error.message, data: error.data }
    console.error('sample:', path, error)
    return { code: 500, msg: '示例服务器出错了', data: null }
  }
}

async function readBody(request: IncomingMessage) {
  const parts: Buffer[] = []
  for await (const part of request)
    parts.push(part)
  const body = Buffer.concat(parts)
  const type = request.headers['content-type'] ?? ''
  if (!type.startsWith('multipart/'))
    return body.toString()
  // a form is read like any other body, with the address of a picture in its place
  const form = await new Response(body, { headers: { 'Content-Type': type } }).formData()
  return JSON.stringify(Object.fromEntries(await Promise.all([...form].map(async ([name, value]) =>
    [name, typeof value === 'string' ? value : `/sample/uploads/${uploads.push(Buffer.from(await value.arrayBuffer())) - 1}`]))))
}

async function sendPicture(url: URL, response: ServerResponse) {
  const title = decodeURIComponent(url.pathname.slice('/pictures/'.length, -'.svg'.length))
  const size = (name: string, usual: number) => Math.min(2000, Number(url.searchParams.get(name)) || usual)
  const [width, height] = [size('w', 240), size('h', 180)]
  const drawing = draw(title, width, height, url.searchParams.get('label') ?? undefined)
  // the first time, the pixels take a while to make, and the drawing stands for them
  const pixels = await Promise.race([toPixels(drawing, width, height), new Promise<undefined>(resolve => setTimeout(resolve, 200))])
  response.setHeader('Content-Type', pixels ? 'image/webp' : 'image/svg+xml')
  response.setHeader('Cache-Control', `max-age=${pixels ? 86_400 : 60}`)
  response.end(pixels ?? drawing)
}

/** What sample videos show that have no film of their own, and its length in seconds. */
export const film = { name: 'year-of-a-sprig.mp4', seconds: 72 }

/** A video's own film bears its id. */
function filmOf(vid: string) {
  const name = `${basename(vid)}.mp4`
  return existsSync(new URL(`media/${name}`, import.meta.url)) ? name : film.name
}

/** The video service names a film's address to whoever has leave to play it. */
function sendPlayInfo({ searchParams }: URL, { headers }: IncomingMessage, response: ServerResponse) {
  const isAllowed = searchParams.get('SecurityToken') && searchParams.get('Signature')
  response.writeHead(isAllowed ? 200 : 403, { 'Content-Type': 'application/json' })
  response.end(JSON.stringify(isAllowed
    ? { PlayInfoList: { PlayInfo: [{ Definition: 'HD', Encrypt: 0, PlayURL: `http://${headers.host}/sample/media/${filmOf(searchParams.get('VideoId') ?? '')}` }] } }
    : { Code: 'Forbidden' }))
}

const mediaTypes: Record<string, string> = { '.mp3': 'audio/mpeg', '.mp4': 'video/mp4', '.m3u8': 'application/vnd.apple.mpegurl', '.ts': 'video/mp2t' }

/** Sounds and films lie in `media`, and nothing else is sent from there. Players ask for the part they need. A playlist names its pieces of a film by their `bytes`. */
function sendMedia({ pathname, searchParams }: URL, { headers }: IncomingMessage, response: ServerResponse) {
  const name = /^\/media\/([\w-]+)(?:\/lesson)?(\.\w+)$/.exec(pathname)?.slice(1).join('')
  const file = new URL(`media/${name}`, import.meta.url)
  if (!name || !existsSync(file))
    return response.writeHead(404).end()
  const [first, last] = searchParams.get('bytes')?.split('-').map(Number) ?? [0, statSync(file).size - 1]
  const size = last! + 1 - first!
  const [, from, to] = headers.range?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  const start = from ? Number(from) : to ? Math.max(0, size - Number(to)) : 0
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  if (start > end)
    return response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
  response.writeHead(headers.range ? 206 : 200, {
    'Content-Type': mediaTypes[extname(pathname)] ?? 'application/octet-stream',
    'Content-Length': end - start + 1,
    'Accept-Ranges': 'bytes',
    ...headers.range && { 'Content-Range': `bytes ${start}-${end}/${size}` },
  })
  pipeline(createReadStream(file, { start: first! + start, end: first! + end }), response, () => {})
}

/** WeChat's sign-in for web pages. It asks nothing and comes straight back with a code; a browser stays the same user. */
function authorize({ searchParams }: URL, request: IncomingMessage, response: ServerResponse) {
  const user = request.headers.cookie?.match(/wechat=(\w+)/)?.[1] ?? `web${Date.now()}`
  const target = new URL(searchParams.get('redirect_uri') ?? '', config.wxUrl)
  target.searchParams.set('code', `${user}.${Date.now()}`)
  target.searchParams.set('state', searchParams.get('state') ?? '')
  response.writeHead(302, { 'Location': target.href, 'Set-Cookie': `wechat=${user}; Path=/` }).end()
}

/** Stands for the places outside that the app leads to. */
function showStore(response: ServerResponse) {
  response.setHeader('Content-Type', 'text/plain; charset=utf-8')
  response.end('应用的商店页面、安装包或在线客服从这里打开。地址在 src/config.ts 里设置。')
}

/** What the app downloads as its new version: as long on its way as a real one, but nothing to install. */
async function sendPackage(response: ServerResponse) {
  const piece = Buffer.alloc(50_000, 'PK')
  response.writeHead(200, { 'Content-Type': 'application/vnd.android.package-archive', 'Content-Length': 40 * piece.length })
  for (let sent = 0; sent < 40; sent++) {
    response.write(piece)
    await new Promise(resolve => setTimeout(resolve, 60))
  }
  response.end()
}

// Each browser tells with a cookie which of its calls are to go wrong, so tests that run side by side do not meet:
// /sample/faults?getAppKey=timeout&bannerList=526 sets it, /sample/faults clears it.

function keepFaults(url: URL, response: ServerResponse) {
  response.setHeader('Set-Cookie', `faults=${encodeURIComponent(url.searchParams.toString())}; Path=/`)
  response.setHeader('Content-Type', 'text/plain; charset=utf-8')
  response.end([...url.searchParams].map(([name, fault]) => `${name}: ${fault}`).join('\n') || '一切正常')
}

function readFaults(request: IncomingMessage): Record<string, string> {
  const cookie = request.headers.cookie?.match(/faults=([^;]*)/)?.[1] ?? ''
  return Object.fromEntries(new URLSearchParams(decodeURIComponent(cookie)))
}
