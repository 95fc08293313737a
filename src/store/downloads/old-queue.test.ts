import type { Media } from './media'
import type { Failure } from './turns'
import type { LegacyDownload } from '@/store'
import { beforeEach, expect, it } from 'vitest'
import { getStorage } from '@/platform/storage'
import { store } from '@/store'
import { createOldQueue, isInOldList } from './old-queue'

let learner: string
let isOnline: boolean
const said: string[] = []
const removed: string[] = []
const fetching = new Map<string, { resolve: () => void, reject: (failure: Failure) => void }>()

const queue = createOldQueue({
  media: {
    fetch: ({ url }) => new Promise<void>((resolve, reject) => fetching.set(url, { resolve, reject })),
    remove: async ({ url }) => void removed.push(url),
  } as Partial<Media> as Media,
  userId: () => learner,
  isOnline: async () => isOnline,
  explain: error => error as Failure,
  toast: message => said.push(message),
})

const settle = () => new Promise(resolve => setTimeout(resolve))
function record(id: string, more: Partial<LegacyDownload> = {}): LegacyDownload {
  return { courseId: 1, unionId: '', videoAudioId: id, type: 0, status: 0, state: 0, id, title: id, fileName: id, ...more }
}
const states = () => store.downData.map(({ state }) => state)
const stored = () => getStorage<LegacyDownload[]>('downDataAll')!.map(({ id, status }) => `${id}${status}`)

beforeEach(() => {
  localStorage.clear()
  queue.stop()
  learner = '7'
  isOnline = true
  said.length = removed.length = 0
  fetching.clear()
  Object.assign(store, { downData: [], downDataAll: [], isDown: 0 })
})

it('one after the other, and what fails waits for the next batch', async () => {
  queue.add([record('a'), record('b')])
  expect([states(), store.isDown]).toEqual([[2, 0], 1])
  fetching.get('a')!.reject({ message: '下载失败' })
  await settle()
  expect(states()).toEqual([3, 2])
  fetching.get('b')!.resolve()
  await settle()
  expect([states(), store.isDown, said, stored()]).toEqual([[3, 4], 0, ['下载失败', '全部下载完成'], ['a0', 'b1']])
  expect(store.downDataAll[1]).toMatchObject({ status: 1, progress: 100, sumbitDownloadTime: expect.any(String) })

  queue.add([record('c')])
  expect(states()).toEqual([2, 4, 0])
})

it('without a network it waits, and goes on by itself', async () => {
  queue.add([record('a')])
  isOnline = false
  fetching.get('a')!.reject({ message: '', isPassing: true })
  await settle()
  expect([states(), store.isDown]).toEqual([[0], 0])
  queue.heedNetwork(isOnline = true)
  expect(states()).toEqual([2])
})

it('a lesson is deleted with its file, and the film of the same number stays', async () => {
  queue.add([record('a'), record('b'), record('vid', { videoAudioId: 'a', type: 1 })])
  queue.deleteStorageSync([store.downData[0]!])
  fetching.get('a')!.resolve()
  await settle()
  expect(store.downDataAll.map(({ id }) => id)).toEqual(['b', 'vid'])
  expect([states(), stored(), removed[0]]).toEqual([[2, 0], ['b0', 'vid0'], 'a'])
})

it('each learner has their own', async () => {
  queue.add([record('a')])
  fetching.get('a')!.resolve()
  await settle()
  learner = '8'
  queue.forget()
  expect([store.downData, store.downDataAll]).toEqual([[], []])
  queue.add([record('b')])
  expect(stored()).toEqual(['a1', 'b0'])
  expect(isInOldList({ url: 'a', type: 0 })).toBe(true)
  learner = '7'
  queue.forget()
  expect(store.downDataAll.map(({ id }) => id)).toEqual(['a'])
})
