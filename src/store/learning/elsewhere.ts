import type { ProgressReport } from './records'
import type { CourseMaterial } from '@/common/contents'
import { entriesOf, findItem, isSame, kindOf, progressOf } from '@/common/contents'
import { getStoredList, setStorage } from '@/platform/storage'

// Learners go on with a course on another phone. The server tells where they are in it, but not since when: whether that
// is news shows by what this phone told last.

type Place = Pick<ProgressReport, 'userId' | 'courseId' | 'materialId' | 'conId' | 'duration'>

/** The last place in each course that the server has taken from this phone. */
const told = 'toldPlaces'
const toldKept = 100

const isSameCourse = (one: Place, other: Place) => isSame(one.userId, other.userId) && isSame(one.courseId, other.courseId)

export function keepTold({ userId, courseId, materialId, conId, conType, duration }: ProgressReport) {
  // articles are read beside what is heard and watched
  if (kindOf(conType) === 'article')
    return
  const place = { userId, courseId, materialId, conId, duration }
  setStorage(told, [...getStoredList<Place>(told).filter(other => !isSameCourse(other, place)), place].slice(-toldKept))
}

/** What the server may know of a course from this phone: an answer that was lost leaves open whether a report has come. */
export function toldPlaces(reports: ProgressReport[]): Place[] {
  const last = reports[0] && getStoredList<Place>(told).find(place => isSameCourse(place, reports[0]!))
  return last ? [last, ...reports] : []
}

/** The lesson with which the learner has gone on elsewhere since this phone told these `places`, if they have. */
export function findElsewhere(places: Place[], lessons: CourseMaterial[]): CourseMaterial | undefined {
  const studied = lessons.filter(lesson => lesson.userCourseInfoVo).at(-1)
  if (!places.length || !studied || kindOf(studied.conType) === 'article')
    return
  const lesson = { ...studied, list: entriesOf(studied.userCourseInfoVo!) }
  const leftAt = (id: Place['conId']) => Number(findItem(lesson, id)?.playProgressEntity?.duration ?? 0)
  // servers may keep whole seconds
  const isOwn = places.some(({ materialId, conId, duration }) => isSame(materialId, lesson.materialId) && Math.abs(leftAt(conId) - duration) <= 1)
  return isOwn ? undefined : lesson
}

/** Whether the server has the learner further on in what a report is about, or at its end. What is finished stays so. */
export function isOvertaken({ materialId, conId, playProcess }: ProgressReport, lesson: Pick<CourseMaterial, 'materialId' | 'list'>) {
  const item = isSame(materialId, lesson.materialId) ? findItem(lesson, conId) : undefined
  return playProcess < 100 && item !== undefined && progressOf(item) > playProcess
}
