import { expect, it, vi } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { closeListeningRecord } from '@/store/playback/listening-record'
import { courseMaterialRecord, playedPercent } from './lesson-record'
import { answer, at, bodies, lesson, sent, settle } from './test-lesson'

vi.mock('@/platform/http', async original => ({ ...await original<object>(), request: vi.fn() }))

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

it('reports nothing for guests', async () => {
  store.userBaseInfo = ''
  await courseMaterialRecord({ type: 0, playObj: lesson, playinfo: at(0) })
  expect(sent).not.toHaveBeenCalled()
})
