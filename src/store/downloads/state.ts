import type { CourseDownloads, DownInfo } from './types'
import type { CourseContentItem, Id } from '@/common/contents'
import { computed, reactive } from 'vue'
import { isSame } from '@/common/contents'

/** The downloads of the learner who is signed in. Only the queue changes them. */
export const download = reactive({
  /** In the order in which they were asked for. */
  downloadListNew: [] as DownInfo[],
  /** Something is being fetched, or about to be. */
  isDownLoading: false,
  /** The rows have been read in this run. */
  isLoaded: false,
})

/** One entry for what is finished of a course, one for what is not; those that are not come first. */
export const courseDownList = computed(() => {
  const groups = new Map<string, CourseDownloads>()
  for (const { courseId, courseTitle, titlePhoto, isDown, percent } of download.downloadListNew) {
    const key = `${isDown} ${courseId}`
    const group = groups.get(key) ?? { courseId, courseTitle, titlePhoto, isDown, total: 0, percentTotal: 0 }
    groups.set(key, { ...group, total: group.total + 1, percentTotal: group.percentTotal + percent })
  }
  return [...groups.values()].sort((one, other) => one.isDown - other.isDown)
})

/** The rows of a course or album that are finished, or those that are not. */
export function courseDownItemList(courseId: string, isDown: 0 | 1) {
  return download.downloadListNew.filter(row => isSame(row.courseId, courseId) && row.isDown === isDown)
}

const finished = computed(() => new Set(download.downloadListNew.filter(({ isDown }) => isDown).flatMap(({ courseId, type, videoAudioId, url }) =>
  [`${courseId} ${type} ${videoAudioId}`, `${courseId} ${url}`])))

/** Whether an item of a course's contents is on this phone. */
export function isDownloaded(courseId: Id, { id, aliUrl, aliVid }: Pick<CourseContentItem, 'id' | 'aliUrl' | 'aliVid'>) {
  return [`${aliVid ? 1 : 0} ${id}`, aliVid || aliUrl].some(name => finished.value.has(`${courseId} ${name}`))
}
