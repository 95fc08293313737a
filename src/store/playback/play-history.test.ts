import { beforeEach, expect, it } from 'vitest'
import { flushStorage, getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { keepAudioPosition, keepVideoPosition, openPlace } from './play-history'

const key = 'broadcastHistoryList'
const video = { courseId: '8', materialId: 80, videoId: 801, videoTitle: '第一讲' }

beforeEach(() => {
  store.$reset()
  store.userBaseInfo = { userId: 9, alias: '', face: '', phone: '' }
  setStorage(key, [{ courseId: 7, playTime: 0 }, { courseId: 8, playTime: 0, conType: 3 }, { courseId: 6, userId: 5, playTime: 0 }])
})

function kept() {
  flushStorage()
  return getStorage<{ playTime: number }[]>(key)!
}

it.each([
  ['its own entry', 8, [0, 95, 0]],
  ['no other course\'s', 7, [0, 0, 0]],
  ['none while none is open', 1, [0, 0, 0]],
])('a video\'s position goes into %s', (_, open, times) => {
  openPlace(open)
  keepVideoPosition(video, 95.8)
  expect(store.broadcastHistoryList.map(({ playTime }) => playTime)).toEqual(times)
  expect(kept().map(({ playTime }) => playTime)).toEqual(times)
  if (open === 8)
    expect(kept()[1]).toMatchObject({ videoId: 801, videoTitle: '第一讲', playTime: 95, conType: 3 })
})

it('the place of another learner is neither found nor changed', () => {
  expect(openPlace(6)).toBeUndefined()
  openPlace(8)
  keepVideoPosition(video, 10)
  store.userBaseInfo = { userId: 5, alias: '', face: '', phone: '' }
  expect(openPlace(6)).toMatchObject({ userId: 5 })
  store.userBaseInfo = { userId: 9, alias: '', face: '', phone: '' }
  keepVideoPosition({ ...video, courseId: 6 }, 50)
  expect(kept().map(({ playTime }) => playTime)).toEqual([0, 10, 0])
})

/** An audio of a bought course is heard. */
function hear(id: number, seconds: number) {
  store.audioOrigin = { kind: 'list', audioType: 1 }
  store.playObj = { courseId: 8, materialId: 81, conType: 6, id, title: `第${id}讲` }
  store.playinfo = { ...store.playinfo, id, current_value: seconds }
  keepAudioPosition()
}

it('the place follows what is heard, and leaves those alone that another tab has written', () => {
  hear(811, 20)
  setStorage(key, [...kept(), { courseId: 3, userId: 9, videoId: 31 }])
  hear(812, 5)
  expect(kept().slice(1)).toMatchObject([{ courseId: 8, materialId: 81, videoId: 812, videoTitle: '第812讲', playinfo: { current_value: 5 } }, { courseId: 6 }, { courseId: 3 }])
  expect(openPlace(8)).toMatchObject({ videoId: 812 })
  expect(openPlace(3)).toMatchObject({ videoId: 31 })
})
