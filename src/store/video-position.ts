import type { Id } from '@/common/contents'
import { isSame } from '@/common/contents'
import { setStorageSoon } from '@/platform/storage'
import { store } from '.'

interface CourseVideo { courseId: Id, materialId: Id, videoId: Id, videoTitle: string }

/** Keeps where a video stands in the play history, for a course that has an entry there. */
export function keepVideoPosition(video: CourseVideo, seconds: number) {
  const entry = store.broadcastHistoryList[store.vuex_playIndex]
  // the entry may still be that of the course opened before
  if (!entry || !isSame(entry.courseId, video.courseId))
    return
  Object.assign(entry, video, { playTime: Math.floor(seconds) })
  setStorageSoon('broadcastHistoryList', store.broadcastHistoryList)
}
