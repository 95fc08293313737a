import type { StudiedCourse } from './center.vue'
import type { PathCourse } from './detail.vue'
import { isSame } from '@/common/contents'

/** A course of a path, as far as this learner has come with it. */
export interface Step {
  course: PathCourse
  isOwned: boolean
  /** In percent, where it is known. */
  progress?: number
  /** The first one that is not finished. */
  isNext: boolean
  state: string
}

/** `studied` is undefined while nobody knows how far the learner is. */
export function stepsOf(courses: PathCourse[], isJustBought: (course: PathCourse) => boolean, studied?: StudiedCourse[]): Step[] {
  const steps = courses.map((course) => {
    const isOwned = Boolean(course.isPay) || isJustBought(course)
    const progress = isOwned ? studied?.find(({ courseId }) => isSame(courseId, course.courseId))?.playProcess ?? undefined : undefined
    return { course, isOwned, progress, isNext: false, state: describe(isOwned, progress) }
  })
  const next = steps.find(({ progress = 0 }) => progress < 100)
  // of a course that the learner has, it may be finished
  if (next && (studied || !next.isOwned))
    next.isNext = true
  return steps
}

function describe(isOwned: boolean, progress = 0) {
  if (!isOwned)
    return '还未加入'
  return progress >= 100 ? '已学完' : progress ? `已学${progress}%` : '已加入'
}
