import { expect, it } from 'vitest'
import { flushStorage, getStorage } from '@/platform/storage'
import { store } from '.'
import { keepVideoPosition } from './video-position'

it.each([
  ['its own entry', 1, [0, 95]],
  ['no other course\'s', 0, [0, 0]],
  ['none while none is open', -1, [0, 0]],
])('a video\'s position goes into %s', (_, open, times) => {
  store.broadcastHistoryList = [{ courseId: 7, playTime: 0 }, { courseId: 8, playTime: 0, conType: 3 }]
  store.vuex_playIndex = open
  keepVideoPosition({ courseId: '8', materialId: 80, videoId: 801, videoTitle: '第一讲' }, 95.8)
  flushStorage()
  expect(store.broadcastHistoryList.map(({ playTime }) => playTime)).toEqual(times)
  if (open === 1)
    expect(getStorage('broadcastHistoryList')[1]).toMatchObject({ videoId: 801, videoTitle: '第一讲', playTime: 95, conType: 3 })
})
