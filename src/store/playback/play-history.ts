import type { Id } from '@/common/contents'
import type { PlayInfo } from '@/store'
import { isSame } from '@/common/contents'
import { changeStorageSoon, getStoredList } from '@/platform/storage'
import { store } from '@/store'
import { learner } from '@/store/learning/records'

/** Where a learner was last in a course, on the pages that show one lesson at a time. */
interface CoursePlace {
  /** Earlier versions did not say whose it is. */
  userId?: Id
  courseId: Id
  materialId: Id
  conType: Id
  type: number
  /** The video or audio. */
  videoId: Id
  videoTitle: string
  /** Where the video was left, in seconds. That of an audio is in `playinfo`. */
  playTime: number
  playinfo: PlayInfo
}

const history = 'broadcastHistoryList'

const isPlaceIn = (courseId: Id, userId?: Id) => (place: CoursePlace) => isSame(place.courseId, courseId) && isSame(place.userId ?? userId, userId)

function keep(place: CoursePlace) {
  const isBefore = isPlaceIn(place.courseId, place.userId)
  const putIn = (places: CoursePlace[]) => places.some(isBefore) ? places.map(other => isBefore(other) ? place : other) : [...places, place]
  point(putIn(store.broadcastHistoryList), isBefore)
  // another tab may have other courses open
  changeStorageSoon<CoursePlace[]>(history, (places = []) => putIn(places))
}

function point(places: CoursePlace[], isCurrent: (place: CoursePlace) => boolean) {
  store.broadcastHistoryList = places
  store.vuex_playIndex = places.findIndex(isCurrent)
}

/** Finds where the learner was last in this course. From now on, its videos keep their position there. */
export function openPlace(courseId: Id): CoursePlace | undefined {
  point(getStoredList(history), isPlaceIn(courseId, learner().userId))
  return store.broadcastHistoryList[store.vuex_playIndex]
}

/** The place that is open, if it is this learner's. */
function openedPlace() {
  const place: CoursePlace | undefined = store.broadcastHistoryList[store.vuex_playIndex]
  return place && isPlaceIn(place.courseId, learner().userId)(place) ? place : undefined
}

interface CourseVideo { courseId: Id, materialId: Id, videoId: Id, videoTitle: string }

/** Stores the position of a video, if its course has a place. */
export function keepVideoPosition(video: CourseVideo, seconds: number) {
  const place = openedPlace()
  // the open place may still be that of the course opened before
  if (place && isSame(place.courseId, video.courseId))
    keep({ ...place, ...video, playTime: Math.floor(seconds) })
}

/** A bought course is heard lesson by lesson: its place follows, also when the page is gone. */
function heardPlace(): CoursePlace | undefined {
  const { audioOrigin, playObj: { courseId, materialId, conType, id, title }, playinfo } = store
  if (audioOrigin.audioType === 1)
    return { userId: learner().userId, courseId, materialId, conType, type: 0, videoId: id, videoTitle: title, playTime: 0, playinfo }
}

/** Stores the position of what is heard. */
export function keepAudioPosition() {
  const place = heardPlace() ?? openedPlace()
  if (place && isSame(place.videoId, store.playinfo.id))
    keep({ ...place, playinfo: { ...store.playinfo } })
}
