import type { CourseSaleInfo } from './course-sale'
import type { TrialItem } from './trial'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { connectSession } from '@/common/session'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { turnTrial, useTrial, wantedTrial } from './trial'

vi.mock('@/platform/audio')
const request = vi.hoisted(() => vi.fn())
vi.mock('@/platform/http', async original => ({ ...await original<object>(), request }))

const items = [
  { id: 91, conId: 1, conType: 5 },
  { id: 92, conId: 2, conType: 3 },
  { id: 93, conId: 3, conType: 7 },
  { id: 94, conId: 91, conType: 6 },
] as TrialItem[]

beforeEach(() => {
  connectSession(store)
  store.$reset()
  request.mockResolvedValue({ data: { code: 200, data: { records: items } } })
})

it.each([
  ['nothing', {}, undefined],
  ['an audio by its own id', { isPlay: 'true', videoId: '94' }, 94],
  ['a video by its content\'s id', { isAudition: 'true', videoId: '3' }, 93],
  ['an audio by its content\'s id, where its kind is told', { isAudition: 'true', videoId: '91', conType: '5' }, 94],
  ['nothing for an article', { isAudition: 'true', videoId: '91', conType: '0' }, undefined],
  ['the first item instead of an audio that is no video', { isAudition: 'true', videoId: '91' }, 91],
  ['the first item where none is named', { isPlay: 'true' }, 91],
])('a page plays %s when it is opened', (_, query, id) => {
  expect(wantedTrial(items, query)?.id).toBe(id)
})

it.each([
  ['goes on by itself', 3, [92, 93, 94, undefined]],
  ['goes forward and round', 1, [92, 93, 94, 91]],
  ['goes back to the first', 0, [91, 91, 92, 93]],
] as const)('a list %s', (_, direction, ids) => {
  expect(items.map(item => turnTrial(items, item, direction)?.id)).toEqual(ids)
})

it.each([
  ['keeps the open record of a lesson that sounds', false, 5],
  ['forgets a record that nothing will close', true, null],
])('entering the page %s', async (_, paused, left) => {
  store.paused = paused
  setStorage('courseMaterialRecordId', 5)
  await useTrial(ref({ courseId: 7 } as CourseSaleInfo), {}).freeMaterialsV2()
  expect(getStorage('courseMaterialRecordId')).toBe(left)
})

it('a list that another course plays on from stays as it is until a lesson is tried here', async () => {
  const others = [{ id: 1 }]
  Object.assign(store, { token: 't', paused: false, audioOrigin: { kind: 'trial' }, vuex_auditionList: others, auditionItem: { id: 91, courseId: 8 } })
  const { freeMaterialsV2, audition } = useTrial(ref({ courseId: 7 } as CourseSaleInfo), {})
  expect(await freeMaterialsV2()).toBeUndefined()
  expect(store.vuex_auditionList).toEqual(others)
  audition(items[3]!)
  expect([store.vuex_auditionList, store.auditionItem.index, store.auditionItem.courseId]).toEqual([items, 3, 7])
})

it('gives its player back when another page has played something else', async () => {
  Object.assign(store, { token: 't' })
  const { freeMaterialsV2, audition, playing } = useTrial(ref({ courseId: 7 } as CourseSaleInfo), {})
  await freeMaterialsV2()
  audition(items[0]!)
  await nextTick()
  expect(playing.value).toBe(items[0])
  store.auditionItem = { ...items[0], index: 0, courseId: 8 }
  await nextTick()
  expect(playing.value).toBeUndefined()
})
