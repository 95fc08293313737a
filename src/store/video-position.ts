import type { Id } from '@/common/contents'
import { isSame } from '@/common/contents'
import { setStorageSoon } from '@/platform/storage'
import { store } from '.'

interface CourseVideo { courseId: Id, materialId: Id, videoId: Id, videoTitle: string }

/** Stores the position of a video in the play history, if its course has an entry there. */
export function keepVideoPosition(video: CourseVideo, seconds: number) {
  const entry = store.broadcastHistoryList[store.vuex_playIndex]
  // the current entry may belong to the course that was open before
  if (!entry || !isSame(entry.courseId, video.courseId))
    return
  Object.assign(entry, video, { playTime: Math.floor(seconds) })
  setStorageSoon('broadcastHistoryList', store.broadcastHistoryList)
}
