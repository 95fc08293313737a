import type { Origin } from './queue'
import type { AudioEvents } from '@/platform/audio'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { connectSession } from '@/common/session'
import { hearAudio, seekAudio } from '@/platform/audio'
import { HttpFailure } from '@/platform/http'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { AUDIO_SEEKTO, AUDIO_STOP } from './audio'
import { catchUp } from './catch-up'
import { operation, putBack, study } from './queue'

vi.mock('@/platform/audio')
vi.mock('@/platform/network', () => ({ getNetworkState: async () => ({ isConnected: true, type: 'wifi' }) }))
const request = vi.hoisted(() => vi.fn())
vi.mock('@/platform/http', async original => ({ ...await original<object>(), request }))

const player = vi.mocked(hearAudio).mock.calls[0]![0] as AudioEvents
const lesson = { courseId: 4, materialId: 5, conType: 6, id: 11, title: '', aliUrl: '/11.mp3', playTime: 0 }
const other = { ...lesson, id: 12, aliUrl: '/12.mp3' }
const film = { ...lesson, conType: 7 }

/** Where the server has the learner in the lesson, in seconds, and how long it takes to say so. */
let left: number
let delay: number
const asked = () => request.mock.calls.filter(([{ url }]) => url.endsWith('/getUserCourseInfo4AppV3')).length

beforeEach(async () => {
  vi.useFakeTimers()
  connectSession(store)
  store.$reset()
  localStorage.clear()
  Object.assign(store, { token: 'token-9', userBaseInfo: { userId: 9, alias: '', face: '', phone: '' } })
  left = 50
  delay = 500
  request.mockImplementation(async ({ url }) => {
    if (!url.endsWith('/getUserCourseInfo4AppV3'))
      return { data: { code: 200, data: null }, statusCode: 200 }
    await new Promise(resolve => setTimeout(resolve, delay))
    return { data: { code: 200, data: { courseAudios: [{ id: 11, playProgress: 80, playProgressEntity: { duration: left } }, { id: 12 }] } }, statusCode: 200 }
  })
  study({ lesson: { ...lesson }, tracks: [], origin: { kind: 'lesson' } })
  player.playing()
  player.time(30, 60)
  AUDIO_STOP()
  await vi.advanceTimersByTimeAsync(1000)
  expect(getStorage('unsentProgress')).toEqual([])
  vi.clearAllMocks()
})
afterEach(() => vi.useRealTimers())

async function comeBack(meanwhile = () => {}) {
  catchUp()
  await vi.advanceTimersByTimeAsync(100)
  meanwhile()
  await vi.advanceTimersByTimeAsync(5000)
}

it('a lesson that rests goes on where the learner has got to on another phone, and nobody is told', async () => {
  await comeBack()
  expect([store.playinfo.current_value, store.playObj.playProgress]).toEqual([50, 80])
  expect(seekAudio).toHaveBeenCalledExactlyOnceWith(50)
  expect(request).toHaveBeenCalledOnce()
})

it.each([
  ['nobody has gone on with it', () => (left = 30.4), undefined, 1],
  ['the answer takes long', () => (delay = 3000), undefined, 1],
  ['there is no answer', () => request.mockRejectedValue(new HttpFailure({ errMsg: '' })), undefined, 1],
  ['the learner plays it', undefined, () => operation(), 1],
  ['the learner has played it for a moment', undefined, () => {
    operation()
    player.playing()
    player.time(30.1, 60)
    AUDIO_STOP()
  }, 1],
  ['the learner moves it', undefined, () => AUDIO_SEEKTO(30), 1],
  ['the learner chooses another', undefined, () => {
    study({ lesson: other, tracks: [], origin: store.audioOrigin })
    AUDIO_STOP()
  }, 1],
  ['somebody else signs in', undefined, () => (store.userBaseInfo = { userId: 10, alias: '', face: '', phone: '' }), 1],
  ['the server has not heard of this phone\'s place', () => setStorage('unsentProgress', [{ ...lesson, userId: 9, conId: 11, playProcess: 50, duration: 30 }]), undefined, 0],
  ['it sounds', () => operation(), undefined, 0],
  ['it is only tried', () => (store.audioOrigin = { kind: 'trial' }), undefined, 0],
  ['a film has no page any more', () => study({ lesson: film, tracks: [], origin: { kind: 'lesson' } }), undefined, 0],
])('nothing moves when %s', async (_, before = () => {}, meanwhile, requests) => {
  before()
  await comeBack(meanwhile)
  expect(vi.mocked(seekAudio).mock.calls.filter(([seconds]) => seconds === left)).toEqual([])
  expect(store.playinfo.current_value).not.toBe(left)
  expect(asked()).toBe(requests)
})

it('so does one that its page puts back after something else has played', async () => {
  const { audioOrigin } = store
  study({ lesson: other, tracks: [], origin: { kind: 'lesson' } })
  putBack(audioOrigin)
  await vi.advanceTimersByTimeAsync(1000)
  expect([store.playinfo.id, store.playinfo.current_value]).toEqual([11, 50])
})

it('so does one that rests while the network is away', async () => {
  store.isNetwork = false
  await vi.advanceTimersByTimeAsync(0)
  store.isNetwork = true
  await vi.advanceTimersByTimeAsync(1000)
  expect(store.playinfo.current_value).toBe(50)
})

it('a film is moved by its page', async () => {
  const origin: Origin = { kind: 'lesson', moveFilm: vi.fn() }
  study({ lesson: { ...film }, tracks: [], origin })
  await comeBack()
  expect(origin.moveFilm).toHaveBeenCalledExactlyOnceWith(50)
})
