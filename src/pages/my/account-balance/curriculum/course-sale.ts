import type { Id } from '@/common/contents'
import type { CourseForSale } from '@/common/order'
import type { PageQuery } from '@/platform/pages'
import { ref } from 'vue'
import { oneAtATime } from '@/common/taps'
import { postToCourses } from '@/components/sales/use-quote'
import { toast } from '@/platform/dialogs'
import { trackEvent } from '@/platform/statistics'
import { store } from '@/store'

export interface Teacher { id: Id, headPortrait: string, name: string, position: string, motto: string }

export interface CourseSaleInfo extends CourseForSale {
  /** The large picture. */
  infoImg: string
  /** What the course costs, and what it used to. */
  priceS: number | string
  originPriceS: number | string
  /** The one price of a course that the year card opens. */
  realCoursePayPrice?: number | string
  isFavor: number
  totalFavorNum: number
  teacherList?: Teacher[] | null
  courseInfoList?: { content: string }[] | null
  /** By what right the learner has the course already. */
  courseRightSource?: string | null
}

/** Asks about a course. Those that the year card opens have an address of their own, the second one. */
export function postForCourse<Data>([path, yearCardPath]: [string, string], { courseId, yearCardCourseId }: { courseId?: Id, yearCardCourseId?: Id | null }, more: object = {}) {
  return yearCardCourseId ? postToCourses<Data>(yearCardPath, { courseId, yearCardCourseId, ...more }) : postToCourses<Data>(path, { courseId, ...more })
}

/** The course as it is sold to this learner. */
export function useCourseSale(query: PageQuery) {
  const course = ref<CourseSaleInfo>()
  const isFailed = ref(false)

  async function courseInfoPayBeforeV2() {
    isFailed.value = false
    try {
      course.value = await postForCourse<CourseSaleInfo>(['/api/lectures/courseInfoPayBeforeV4', '/api/lectures/yearCardCourseInfoPayBefore'], course.value ?? query, { appKey: store.vuex_appkey })
      trackEvent('course_detail', course.value.title)
    }
    catch {
      isFailed.value = true
    }
  }

  /** The server is told how it was before the tap, and says how it is now. */
  const likeCourse = oneAtATime(async () => {
    if (!store.token)
      return store.askSignIn()
    const { courseId, isFavor } = course.value!
    const { courseTotalLike: totalFavorNum, favor } = await postToCourses<{ courseTotalLike: number, favor: number }>('/api/lectures/likeCourse', { appKey: store.vuex_appkey, courseId, status: isFavor ? 1 : 0 })
    Object.assign(course.value!, { totalFavorNum, isFavor: favor })
    toast(favor === 1 ? '点赞成功' : '取消点赞')
  })

  return { course, isFailed, courseInfoPayBeforeV2, likeCourse }
}
