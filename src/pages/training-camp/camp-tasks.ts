import type { Id } from '@/common/contents'
import type { LessonTask } from '@/store/learning/camp-task'
import { writeIdentifier } from '@/common/cipher'
import { kindOf } from '@/common/contents'
import { openContent } from '@/common/open-content'
import { listOf } from '@/common/reply'
import { navigateTo } from '@/platform/pages'
import { isTaskDone } from '@/store/learning/camp-task'
import { pause } from '@/store/playback/queue'

export interface CampLesson extends LessonTask { isFinish: number, albumId?: Id, title: string }

/** A test on another site. */
interface SelfTest {
  taskId: Id
  isFinish: number
  materialId: Id
  homeworkId: Id
  isOverdue?: number
  /** Weekly camps tell the score. */
  totalValue?: Id | null
}

export interface CampTaskSection { sectionName: string, course?: CampLesson | null, homework?: SelfTest | null }

/** The day or week that a task page is about. */
interface CampPeriod { trainingCampId: string, trainingCampContentId: string }

/** Camps change their tasks at midnight in China, wherever the learner is. */
export const campDay = (time = Date.now()) => Math.floor((time / 3_600_000 + 8) / 24)

/** The sections as they stand: the server may not know yet which lessons are done. */
export function withDone(sections: CampTaskSection[] | null | undefined, period: CampPeriod): CampTaskSection[] {
  return listOf(sections).map((section) => {
    const { course } = section
    const isDone = course && isTaskDone({ ...period, trainingCampTaskId: course.taskId })
    return isDone ? { ...section, course: { ...course, isFinish: 1 } } : section
  })
}

/** Opens a lesson on the study page, even one to read. */
export function openReplay({ conId, courseId, materialId, title }: CampLesson) {
  pause()
  openContent('lesson', conId, { courseId, title, materialId })
}

/** Opens a lesson where it is studied. What sounds goes on below one to read. */
export function openLesson(lesson: CampLesson) {
  const { conId, conType, courseId, materialId, albumId, title } = lesson
  if (kindOf(conType) !== 'article')
    return openReplay(lesson)
  navigateTo('/pages/listening/curriculum/curriulum-article', {
    articleid: writeIdentifier(conId),
    conType,
    courseId: writeIdentifier(courseId),
    title,
    isLearn: 0,
    materialId: writeIdentifier(materialId),
    albumId: writeIdentifier(albumId ?? ''),
  })
}
