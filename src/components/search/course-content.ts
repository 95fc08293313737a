import type { Id } from '@/common/contents'
import type { PageTarget } from '@/platform/pages'
import { writeIdentifier } from '@/common/cipher'
import { isSame, kindOf } from '@/common/contents'
import { findContent } from '@/common/open-content'
import { navigateTo } from '@/platform/pages'
import { store } from '@/store'
import { pause } from '@/store/playback/queue'

/** A piece of a course's contents, as the search server knows it. */
export interface CourseContent {
  /** The id of its lesson. */
  id: Id
  title: string
  /** The kind of content, see `kindOf`. */
  s_type: Id
  /** Its own id. */
  business_id: Id
  course_id: Id
  /** 1 can be tried for free. A reply has either field. */
  isHidden?: Id | null
  is_hidden?: Id | null
}

export const isFree = ({ isHidden, is_hidden }: CourseContent) => [isHidden, is_hidden].some(mark => Number(mark) === 1)

interface Opening {
  /** Opens the course where the learner left it. Guests are not asked to sign in, and nothing is a trial. */
  isContinued?: boolean
}

/** The page of a piece of a course's contents: its trial where it is free, else its reader or its place in the course. */
export function findCourseContent(content: CourseContent, { isContinued }: Opening = {}): PageTarget {
  const { id: materialId, title, s_type: conType, business_id: id, course_id: courseId } = content
  if (isFree(content) && !isContinued)
    return findContent('course', courseId, { isAudition: true, videoId: id, conType })!
  if (isSame(conType, 8))
    return { to: '/pages/listening/curriculum/curriculum-article-list', query: { courseId, materialId, title, isLearn: 0 } }
  if (kindOf(conType) === 'article')
    return { to: '/pages/listening/curriculum/curriulum-article', query: { articleid: writeIdentifier(id), title, materialId, courseId, conType, isLearn: 0 } }
  return isContinued
    ? { to: '/pages/listening/curriculum/curriulum-detail-video', query: { courseId, materialId, title, isPlay: 0 } }
    : findContent('lesson', id, { courseId, materialId, title })!
}

/** Handles a tap on a piece of a course's contents. What plays falls silent, except for what is read. */
export function openCourseContent(content: CourseContent, opening: Opening = {}) {
  if (!store.token && !opening.isContinued)
    return store.askSignIn()
  if (kindOf(content.s_type) !== 'article' || (isFree(content) && !opening.isContinued))
    pause()
  const { to, query } = findCourseContent(content, opening)
  navigateTo(to, query)
}
