import type { KeptFiles } from './kept-files'
import { Buffer } from 'node:buffer'
import { beforeEach, expect, it, vi } from 'vitest'
import { transfer } from './transfer'

const piece = 256 * 1024
/** What the phone keeps, and what the server has. */
let kept: Buffer
let file: Buffer
let tag: string
const asked: string[] = []
/** Changes a reply on its way. */
let spoil: (from: number) => Response | undefined

const files = {
  sizeOf: async () => kept.length,
  append: async (_, size, bytes) => {
    expect(size).toBe(kept.length)
    kept = Buffer.concat([kept, Buffer.from(bytes)])
  },
  remove: async () => void (kept = Buffer.alloc(0)),
} as Partial<KeptFiles> as KeptFiles

const content = (length: number, start = 0) => Buffer.concat([Buffer.from('ID3'), Buffer.from(Uint8Array.from({ length: length - 3 }, (_, index) => (index + start) % 251))])

beforeEach(() => {
  kept = Buffer.alloc(0)
  file = content(2.5 * piece)
  tag = 'one'
  asked.length = 0
  spoil = () => undefined
  vi.stubGlobal('fetch', async (_: string, { headers, signal }: { headers: { Range: string }, signal: AbortSignal }) => {
    signal.throwIfAborted()
    asked.push(headers.Range)
    const [from, to = Infinity] = headers.Range.match(/\d+/g)!.map(Number) as [number, number?]
    const reply = spoil(from)
    if (reply)
      return reply
    if (from >= file.length)
      return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${file.length}` } })
    const part = file.subarray(from, to + 1)
    return new Response(new Uint8Array(part), { status: 206, headers: { 'ETag': tag, 'Content-Range': `bytes ${from}-${from + part.length - 1}/${file.length}` } })
  })
})

let version: string | undefined
const run = (more = {}) => transfer(files, { url: 'https://a/b.mp3', path: 'b.mp3', signal: new AbortController().signal, version, begun: begun => (version = begun), ...more })
/** Asks as a phone does. */
const ask = (url: string, init: RequestInit) => fetch(url, init)
const isWhole = () => kept.equals(file)

it.each([
  ['grow where they come fast', 0, [1, 2, 4, 4], {}],
  ['stay small where they come slowly', 3000, Array.from({ length: 10 }, () => 1), {}],
  ['stay small on phones, whose page has to handle them', 0, Array.from({ length: 10 }, () => 1), { ask }],
])('pieces %s, and tell how far the file is', async (_, duration, sizes, more) => {
  file = content(10 * piece)
  let now = 0
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now += duration)
  const told: number[] = []
  await run({ ...more, progress: (received: number, total: number) => told.push(received / total) })
  expect(isWhole()).toBe(true)
  const ranges = asked.map(range => range.match(/\d+/g)!.map(Number) as [number, number])
  expect(ranges.map(([from, to]) => (to + 1 - from) / piece)).toEqual(sizes)
  expect(told.at(-1)).toBe(1)
  expect(told).toEqual([...told].sort((one, other) => one - other))
  clock.mockRestore()
})

/** A reply that ends in the middle with an error. */
function broken(from: number) {
  let isBegun = false
  return new Response(new ReadableStream({ pull(stream) {
    if (isBegun)
      return stream.error(new TypeError('network error'))
    isBegun = true
    stream.enqueue(new Uint8Array(file.subarray(from, from + 1000)))
  } }), { status: 206, headers: { 'ETag': tag, 'Content-Range': `bytes ${from}-${from + piece - 1}/${file.length}` } })
}

it('what had come when the network was lost is kept, and the rest follows', async () => {
  spoil = from => from ? broken(from) : undefined
  await expect(run()).rejects.toMatchObject({ reason: 'network' })
  expect(kept).toHaveLength(piece + 1000)
  spoil = () => undefined
  asked.length = 0
  await run()
  expect(asked[0]).toBe(`bytes=${piece + 1000}-${2 * piece + 999}`)
  expect(isWhole()).toBe(true)
  // an app that was closed before it could say so finds the file whole
  await run()
  expect(isWhole()).toBe(true)
})

it.each([
  ['the server has another file now', () => {
    file = content(2 * piece, 7)
    tag = 'two'
  }],
  ['the new file is shorter than what is here', () => (file = content(500, 9))],
  ['the server sends all of it, whatever is asked for', () => (spoil = () => new Response(new Uint8Array(file), { status: 200 }))],
])('it begins anew when %s', async (_, change) => {
  spoil = from => from ? broken(from) : undefined
  await run().catch(() => {})
  spoil = () => undefined
  change()
  await run()
  expect(isWhole()).toBe(true)
})

it('an error page in the middle takes nothing away', async () => {
  spoil = from => from ? broken(from) : undefined
  await run().catch(() => {})
  spoil = () => new Response('<html>请登录</html>')
  await expect(run()).rejects.toMatchObject({ reason: 'wrong' })
  spoil = () => undefined
  asked.length = 0
  await run()
  expect(asked[0]).toBe(`bytes=${piece + 1000}-${2 * piece + 999}`)
  expect(isWhole()).toBe(true)
})

it('a server that calls the file something else every time sends it all the same, piece by piece', async () => {
  spoil = () => void (tag += '.')
  await run()
  expect(isWhole()).toBe(true)
  expect(asked.every(range => /-\d/.test(range))).toBe(true)
})

it('a server that has another file every time is not asked for ever', async () => {
  spoil = () => void (file = content(file.length + 1))
  await expect(run({ ask })).rejects.toMatchObject({ reason: 'network' })
})

it.each([
  [new Response('', { status: 403 }), 'expired'],
  [new Response('', { status: 503 }), 'network'],
  [new Response('<html>请登录</html>', { headers: { 'Content-Type': 'text/html' } }), 'wrong'],
  [new Response('\n<!DOCTYPE html>'), 'wrong'],
  [new Response('{}', { headers: { 'Content-Type': 'application/json' } }), 'wrong'],
  [new Response('Not found', { headers: { 'Content-Type': 'audio/mpeg' } }), 'wrong'],
  [new Response('Gone. '.repeat(100)), 'wrong'],
  [new Response('\uFEFF没有找到'), 'wrong'],
  [new Response(''), 'network'],
])('keeps no error page: %#', async (reply, reason) => {
  spoil = () => reply
  await expect(run()).rejects.toMatchObject({ reason })
  expect(kept).toHaveLength(0)
})

it.each([
  ['MP4', '0000001c 66747970 69736f6d'],
  ['a piece of one', '00000018 73747970 6d736468'],
  ['MP3', 'fffb9064 00'],
  ['MP3 behind empty bytes', '0000 49443303'],
  ['AAC', 'fff15080'],
  ['a piece of a film', `47${'00'.repeat(187)}47`],
  ['WAV', '52494646 24000000 57415645'],
  ['WebM', '1a45dfa3'],
  ['WMA', '3026b275'],
])('keeps %s', async (_, start) => {
  file = Buffer.from(start.replaceAll(' ', ''), 'hex')
  await run()
  expect(isWhole()).toBe(true)
})

it('a pause is no failure', async () => {
  const ending = new AbortController()
  await expect(run({ signal: ending.signal, progress: () => ending.abort('paused') })).rejects.toBe('paused')
})
