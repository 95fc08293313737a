import type { IncomingMessage, ServerResponse } from 'node:http'
import { decipher, encipher } from '../src/common/codec.ts'
import { config } from '../src/config.ts'
import { draw } from './drawing.ts'

/** What one learner has done while the server runs. Each subject keeps its own fields here. */
export interface Learner {
  token: string
  [field: string]: any
}

/** Gives the data of a reply. `params` is what the app sent. */
export type Endpoint = (params: any, learner: Learner) => unknown

/** The endpoints of one subject, by their path on whichever server they belong to. */
export type Endpoints = Record<string, Endpoint>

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

/** The address of a picture drawn for this title. With `label`, one side stays quiet for text. */
export function picture(title: string, width = 240, height = 180, label = false) {
  return `/sample/pictures/${encodeURIComponent(title)}.svg?w=${width}&h=${height}${label ? '&label' : ''}`
}

const learners = new Map<string, Learner>()

/** The learner a token belongs to. Without one, a guest whom nobody remembers. */
export function findLearner(token = ''): Learner {
  const learner = learners.get(token) ?? { token }
  if (token)
    learners.set(token, learner)
  return learner
}

/** Plays every server: takes a request below `/sample` and answers in the reply envelope. */
export function createServer(endpoints: Endpoints) {
  return async (request: IncomingMessage, response: ServerResponse) => {
    const url = new URL(request.url!, 'http://localhost')
    if (url.pathname.startsWith('/pictures/'))
      return sendPicture(url, response)
    if (url.pathname === '/faults')
      return keepFaults(url, response)

    const path = url.pathname.replace(/^\/\w+/, '')
    const fault = readFaults(request)[path.split('/').pop()!]
    if (fault === 'fail')
      return request.destroy()
    if (fault === 'timeout')
      return
    if (fault === 'slow')
      await new Promise(resolve => setTimeout(resolve, 2000))

    const body = await readBody(request)
    const isSecret = Boolean(body) && !body.startsWith('{')
    const params = isSecret ? JSON.parse(await decipher(body, config.knowledgeKey)) : { ...Object.fromEntries(url.searchParams), ...JSON.parse(body || '{}') }
    const reply = Number(fault) ? { code: Number(fault), msg: '示例服务器按要求拒绝了这次请求', data: null } : answer(endpoints[path], params, url.pathname)
    // pictures get the address under which the app reached this server
    const text = JSON.stringify(reply).replaceAll('"/sample/', `"http://${request.headers.host}/sample/`)
    response.setHeader('Content-Type', 'application/json; charset=utf-8')
    response.end(isSecret ? await encipher(text, config.knowledgeKey) : text)
  }
}

function answer(endpoint: Endpoint | undefined, params: any, path: string) {
  if (!endpoint) {
    console.info('sample: no content for', path)
    return { code: 200, msg: '', data: params.pageNo ? paged([], params) : null }
  }
  try {
    return { code: 200, msg: '', data: endpoint(params, findLearner(params.token)) ?? null }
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
  return Buffer.concat(parts).toString()
}

function sendPicture(url: URL, response: ServerResponse) {
  const title = decodeURIComponent(url.pathname.slice('/pictures/'.length, -'.svg'.length))
  const size = (name: string, usual: number) => Math.min(2000, Number(url.searchParams.get(name)) || usual)
  response.setHeader('Content-Type', 'image/svg+xml')
  response.setHeader('Cache-Control', 'max-age=86400')
  response.end(draw(title, size('w', 240), size('h', 180), url.searchParams.has('label')))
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
