import { beforeEach, expect, it, vi } from 'vitest'
import { connectSession } from '@/common/session'
import { HttpFailure, request } from '@/platform/http'
import { flushStorage, getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { closeListeningRecord } from '@/store/playback/listening-record'
import { courseMaterialRecord, keepAudioProgress, knownProgress, lastPlace, playedPercent, sendUnsentProgress, unsentProgress } from './records'

vi.mock('@/platform/http', async original => ({ ...await original<object>(), request: vi.fn() }))

const sent = vi.mocked(request)
const lesson = { id: 7, courseId: 1, materialId: 2, albumId: 0, conType: 5 }
const at = (current_value: number, duration_value = 60) => ({ ...store.playinfo, current_value, duration_value })
const settle = () => new Promise(resolve => setTimeout(resolve))

/** What went out, by the last part of its path. */
function bodies(name: string) {
  return sent.mock.calls.filter(([{ url }]) => url.endsWith(`/${name}`)).map(([{ data }]) => data as Record<string, any>)
}

function answer(replies: Record<string, unknown>) {
  sent.mockImplementation(async ({ url }) => ({ data: replies[url.split('/').pop()!] ?? { code: 200, data: null } }) as any)
}

beforeEach(() => {
  connectSession(store)
  vi.clearAllMocks()
  localStorage.clear()
  answer({})
  store.userBaseInfo = { userId: 9, alias: '', face: '', phone: '' }
  store.playObj = { ...lesson }
})

it.each([
  [59.4, 60, 100],
  [58.9, 60, 98],
  [29.99, 60, 49],
  [10, 0, 0],
  [0, 60, 0],
])('%d of %d seconds are %d percent', (current_value, duration_value, percent) => {
  expect(playedPercent({ current_value, duration_value })).toBe(percent)
})

it('carries the server\'s ids from one report to the next', async () => {
  answer({ courseMaterialRecord: { code: 200, data: { id: 5, palyPauseId: 6, playStartTime: 'a', playTime: 'b' } } })
  await courseMaterialRecord({ type: 0, playObj: lesson, playinfo: at(0) })
  await courseMaterialRecord({ type: 1, playObj: lesson, playinfo: at(30) })
  expect(bodies('courseMaterialRecord')[1]).toEqual({ type: 1, id: 5, palyPauseId: 6, playStartTime: 'a', playTime: 'b', playProcess: 50, duration: 30 })

  setStorage('courseMaterialRecordId', null)
  await courseMaterialRecord({ type: 3, playObj: lesson, playinfo: at(30), courseMaterialRecordId: 5 })
  expect(getStorage('playTime')).toBe(null)
})

const closeRecord = () => setStorage('courseMaterialRecordId', null)
const openNext = () => setStorage('courseMaterialRecordId', 8)
const chooseNext = () => (store.playObj = { ...lesson, id: 8 })

it.each([
  ['an end', { type: 3, courseMaterialRecordId: 5 }, null, openNext, 8],
  ['a pause', { type: 1 }, 5, closeRecord, null],
  ['a pause', { type: 1 }, 5, openNext, 8],
  ['a start', { type: 0 }, null, chooseNext, null],
] as const)('keeps the next lesson apart when %s is answered late', async (_, record, openId, meanwhile, expected) => {
  setStorage('courseMaterialRecordId', openId)
  sent.mockImplementation(async ({ url }) => {
    if (url.endsWith('/courseMaterialRecord'))
      meanwhile()
    return { data: { code: 200, data: { id: 5 } } } as any
  })
  await courseMaterialRecord({ ...record, playObj: lesson, playinfo: at(30) })
  expect(getStorage('courseMaterialRecordId')).toBe(expected)
})

it('closes a record that opens when its lesson is over already, where that was left', async () => {
  const answers: (() => void)[] = []
  sent.mockImplementation(({ data }) => new Promise(resolve => answers.push(() => resolve({ data: { code: 200, data: { id: (data as any).conId } } } as any))))
  store.audioOrigin = { kind: 'lesson' }
  courseMaterialRecord({ type: 0, playObj: lesson, playinfo: at(0) })
  store.playinfo = at(30)
  closeListeningRecord()
  store.playObj = { ...lesson, id: 8 }
  courseMaterialRecord({ type: 0, playObj: store.playObj, playinfo: at(0) })
  answers.forEach(answer => answer())
  await settle()
  expect(bodies('courseMaterialRecord')).toMatchObject([{ type: 0, conId: 7 }, { type: 0, conId: 8 }, { type: 3, id: 7, playProcess: 50, duration: 30 }])
  expect(getStorage('courseMaterialRecordId')).toBe(8)
})

it.each([
  ['left halfway', { isOver: false }, 30, 50],
  ['left at the last second', { isOver: false }, 59.9, 100],
  ['played to its end', { isOver: true }, 12, 100],
])('reports a lesson %s as it was, also when its record never opened', async (_, { isOver }, position, playProcess) => {
  await courseMaterialRecord({ type: 3, isOver, playObj: lesson, playinfo: at(position) })
  expect(bodies('playProgress')).toMatchObject([{ playProcess, duration: isOver ? 0 : position }])
  expect(bodies('courseMaterialRecord')).toEqual([])
})

it('reports again what only a gateway has answered', async () => {
  sent.mockResolvedValue({ data: '<h1>Bad Gateway</h1>', statusCode: 502 } as any)
  await courseMaterialRecord({ type: 0, playObj: lesson, playinfo: at(0) })
  answer({})
  await sendUnsentProgress()
  await sendUnsentProgress()
  expect(bodies('playProgress')).toHaveLength(2)
})

it('a report that a server fails over holds up no other', async () => {
  sent.mockRejectedValue(new HttpFailure({}))
  for (const id of [7, 8])
    await courseMaterialRecord({ type: 3, playObj: { ...lesson, id }, playinfo: at(15) })
  answer({})
  sent.mockResolvedValueOnce({ data: '<h1>Internal Server Error</h1>', statusCode: 500 } as any)
  await sendUnsentProgress()
  expect(unsentProgress()).toMatchObject([{ conId: 7 }])
})

it('keeps what the learner has heard while their last report was on its way', async () => {
  let reply = (_: unknown) => {}
  sent.mockReturnValueOnce(new Promise<any>(resolve => (reply = resolve)))
  courseMaterialRecord({ type: 3, playObj: lesson, playinfo: at(15) })
  store.playinfo = at(30)
  keepAudioProgress()
  flushStorage()
  // the next lesson's report may be answered first, which is no reason to send this one twice
  await courseMaterialRecord({ type: 3, playObj: { ...lesson, courseId: 3, id: 8 }, playinfo: at(15) })
  await settle()
  expect(bodies('playProgress')).toHaveLength(2)
  reply({ data: { code: 200, data: null } })
  await settle()
  expect(unsentProgress()).toMatchObject([{ duration: 30 }])

  // the next learner on this phone begins where they were themselves
  expect(lastPlace(1)).toMatchObject({ duration: 30 })
  store.userBaseInfo = { userId: 10, alias: '', face: '', phone: '' }
  expect(lastPlace(1)).toBeUndefined()
})

it('without a server, every lesson goes on where it was left, and what was finished stays so', async () => {
  const lessons = [
    { playObj: { ...lesson, id: 7 }, playinfo: at(45) },
    { playObj: { ...lesson, id: 8 }, playinfo: at(60), isOver: true },
    { playObj: { ...lesson, id: 10, playProgress: 100 }, playinfo: at(12) },
    { playObj: { ...lesson, id: 11 }, playinfo: at(6) },
  ]
  for (const heard of lessons)
    await courseMaterialRecord({ type: 3, ...heard })
  await vi.waitFor(() => expect(unsentProgress()).toEqual([]))
  expect(lessons.map(({ playObj }) => knownProgress(playObj))).toEqual([{ playProcess: 75, duration: 45 }, { playProcess: 100, duration: 0 }, { playProcess: 100, duration: 12 }, { playProcess: 10, duration: 6 }])
  expect(lastPlace(1)).toMatchObject({ conId: 11 })
})

it('reports every lesson that did not arrive ahead of the next, each as it was last, and none of another learner', async () => {
  const listen = (id: number, seconds: number) => courseMaterialRecord({ type: 3, playObj: { ...lesson, id }, playinfo: at(seconds) })
  sent.mockRejectedValue(new HttpFailure({}))
  await listen(7, 15)
  await listen(8, 30)
  await listen(7, 45)
  store.userBaseInfo = { userId: 10, alias: '', face: '', phone: '' }
  await listen(7, 6)
  store.userBaseInfo = { userId: 9, alias: '', face: '', phone: '' }
  sent.mockClear()
  sent.mockRejectedValue(new HttpFailure({}))
  await listen(11, 30)
  await settle()
  sent.mockClear()
  answer({})
  await listen(12, 30)
  await settle()
  expect(bodies('playProgress').map(({ userId, conId, duration }) => [userId, conId, duration]))
    .toEqual([[9, 8, 30], [9, 7, 45], [9, 11, 30], [9, 12, 30]])
  await sendUnsentProgress()
  expect(bodies('playProgress')).toHaveLength(4)
})

it('reports what did not arrive when the network is back', async () => {
  store.isNetwork = false
  sent.mockRejectedValue(new HttpFailure({}))
  await courseMaterialRecord({ type: 3, playObj: lesson, playinfo: at(15) })
  sent.mockClear()
  answer({})
  store.isNetwork = true
  await vi.waitFor(() => expect(bodies('playProgress')).toMatchObject([{ conId: 7, duration: 15 }]))
})

it('who signs in while another\'s reports are on their way has their own sent, too', async () => {
  const listen = () => courseMaterialRecord({ type: 3, playObj: lesson, playinfo: at(15) })
  sent.mockRejectedValue(new HttpFailure({}))
  await listen()
  store.userBaseInfo = { userId: 10, alias: '', face: '', phone: '' }
  await listen()
  store.userBaseInfo = { userId: 9, alias: '', face: '', phone: '' }
  await settle()
  sent.mockClear()
  let reply = (_: unknown) => {}
  sent.mockReturnValueOnce(new Promise<any>(resolve => (reply = resolve)))
  answer({})
  sendUnsentProgress()
  store.userBaseInfo = { userId: 10, alias: '', face: '', phone: '' }
  await settle()
  reply({ data: { code: 200, data: null } })
  await vi.waitFor(() => expect(bodies('playProgress').map(({ userId }) => userId)).toEqual([9, 10]))
})

it('reports nothing for guests', async () => {
  store.userBaseInfo = ''
  await courseMaterialRecord({ type: 0, playObj: lesson, playinfo: at(0) })
  expect(sent).not.toHaveBeenCalled()
})

it.each([
  ['refuses', { data: { code: 500 } }, [7, 8, 9, 10]],
  ['breaks down over', { data: '<h1>Bad Gateway</h1>', statusCode: 502 }, [7, 7, 8, 7, 9, 7, 10]],
])('what a server %s is not all brought again by each report that follows', async (_, reply, told) => {
  sent.mockResolvedValue(reply as any)
  for (const id of [7, 8, 9, 10]) {
    await courseMaterialRecord({ type: 3, playObj: { ...lesson, id }, playinfo: at(15) })
    await settle()
  }
  expect(bodies('playProgress').map(({ conId }) => conId)).toEqual(told)
  answer({})
  await sendUnsentProgress()
  expect(unsentProgress()).toEqual([])
})
