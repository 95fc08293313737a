import type { PlayRecord } from '@/common/contents'
import { beforeEach, expect, it, vi } from 'vitest'
import { connectSession } from '@/common/session'
import { request } from '@/platform/http'
import { store } from '@/store'
import { unsentProgress } from '@/store/learning/records'
import { createVideoRecord, endVideoRecord, watchedPercent } from './video-record'

vi.mock('@/platform/http', async original => ({ ...await original<object>(), request: vi.fn() }))
vi.mock('@/platform/audio')

const lesson: PlayRecord = { courseId: 1, materialId: 2, albumId: 2, conType: 7, id: 7, title: '', durationTotal: 600, playTime: 0 }
const settle = () => new Promise(resolve => setTimeout(resolve))

let lastRecord = 0

/** Lists the calls since it was last used: "P" with a percentage for progress, the type and owner for a record. */
function reports() {
  const calls = vi.mocked(request).mock.calls.splice(0)
  return calls.map(([{ url, data }]) => {
    const { playProcess, duration, type, id } = data as Record<string, any>
    return url.endsWith('/playProgress') ? `P ${playProcess}% ${duration}s` : type === 0 ? 'start' : `${['', 'pause', 'resume', 'end'][type]} ${id}`
  })
}

beforeEach(() => {
  connectSession(store)
  vi.clearAllMocks()
  localStorage.clear()
  lastRecord = 0
  vi.mocked(request).mockImplementation(async ({ data }) => ({ data: { code: 200, data: (data as any).type === 0 ? { id: ++lastRecord } : { id: lastRecord } } }) as any)
  store.userBaseInfo = { userId: 9, alias: '', face: '', phone: '' }
  delete lesson.playProgress
  store.playObj = lesson
})

it.each([
  [45, 600, 8],
  [12.345, 100, 13],
  [50.001, 1000, 5],
  [594.1, 600, 100],
  [610, 600, 100],
  [0, 600, 0],
  [30, 0, 0],
])('%d of %d seconds watched are %d percent', (seconds, length, percent) => {
  expect(watchedPercent(seconds, length)).toBe(percent)
})

async function watchTo(seconds: number, video = lesson) {
  const record = createVideoRecord(video)
  await record.start()
  record.play()
  record.moveTo(seconds)
  return record
}

it('reports a video step by step, and an unchanged position once', async () => {
  const record = await watchTo(45)
  record.pause()
  record.pause()
  record.play()
  expect(reports()).toEqual(['start', 'P 8% 45s', 'pause 1', 'pause 1', 'resume 1'])
  record.moveTo(90)
  record.leave()
  expect(reports()).toEqual(['P 15% 90s', 'end 1'])
})

it('closes a record that opens when the video was left already', async () => {
  const record = createVideoRecord(lesson)
  const opened = record.start()
  record.moveTo(45)
  record.leave()
  await opened
  expect(reports()).toEqual(['start', 'P 8% 45s', 'end 1'])
})

it('closes a finished video once, also where it was paused before', async () => {
  const record = await watchTo(600)
  record.pause()
  reports()
  expect(await record.finish()).toBe(true)
  record.leave()
  expect(reports()).toEqual(['end 1', 'P 100% 0s'])
  // played again, it stays finished
  await watchTo(45).then(again => again.pause())
  expect(reports()).toContain('P 100% 45s')
})

it('tells of a lesson finished before that it is', async () => {
  const record = await watchTo(45, { ...lesson, playProgress: 100 })
  record.pause()
  expect(reports()).toContain('P 100% 45s')
})

it.each([
  ['begins', {}, 'P 0% 0s'],
  ['goes on', { playTime: 45 }, 'P 8% 45s'],
  ['begins again', { playTime: 600 }, 'P 0% 0s'],
  ['was finished before', { playProgress: 100 }, 'P 100% 0s'],
])('hears of a task whose video %s', async (_, about, progress) => {
  await createVideoRecord({ ...lesson, ...about }, undefined, true).start()
  expect(reports()).toEqual([progress, 'start'])
})

it('closes a video that was paused on another page when a lesson begins, and opens it anew', async () => {
  const record = await watchTo(45)
  record.pause()
  reports()
  endVideoRecord()
  await settle()
  record.play()
  expect(reports()).toEqual(['end 1', 'start'])
})

it.each([[0, 0], [45, 45], [45.033333333, 45.033333]])('has nothing to tell of a film that was left at second %d and waits at %d, unless it was moved', (playTime, position) => {
  const record = createVideoRecord({ ...lesson, playTime })
  record.moveTo(position)
  record.leave()
  expect([reports(), unsentProgress()]).toEqual([[], []])
})

it('tells at once where a film was moved while it rests, and not again when it is left', async () => {
  const record = await watchTo(45)
  record.pause()
  reports()
  record.moveTo(300)
  record.moveTo(300)
  expect(reports()).toEqual(['P 50% 300s'])
  record.leave()
  expect(reports()).toEqual(['end 1'])
})

it('tells of a film that was moved back to its beginning', () => {
  const record = createVideoRecord(lesson)
  record.moveTo(45)
  record.moveTo(0)
  expect(unsentProgress()).toMatchObject([{ duration: 0 }])
})

it('tells nothing of whoever signs in above a video that rests', async () => {
  const record = await watchTo(45)
  record.pause()
  record.moveTo(90)
  reports()
  store.userBaseInfo = { userId: 10, alias: '', face: '', phone: '' }
  record.moveTo(91)
  record.leave()
  expect(reports()).toEqual(['end 1'])
})
