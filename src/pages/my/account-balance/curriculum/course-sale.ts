import type { Id } from '@/common/contents'
import type { CourseForSale } from '@/common/order'
import type { PageQuery } from '@/platform/pages'
import { computed, ref } from 'vue'
import { mendIdentifier } from '@/common/cipher'
import { askForView } from '@/common/http.interceptor'
import { server } from '@/common/server'
import { oneAtATime } from '@/common/taps'
import { toast } from '@/platform/dialogs'
import { trackEvent } from '@/platform/statistics'
import { store } from '@/store'
import { isJustBought } from '@/store/sales/purchases'

export interface Teacher { id: Id, headPortrait: string, name: string, position: string, motto: string }

export interface CourseSaleInfo extends CourseForSale {
  /** The large picture at the top. */
  infoImg: string
  /** The current price and the old one. */
  priceS: number | string
  originPriceS: number | string
  /** The price of a course that the year card opens. */
  realCoursePayPrice?: number | string
  isFavor: number
  totalFavorNum: number
  teacherList?: Teacher[] | null
  courseInfoList?: { content: string }[] | null
}

/** The course as it is sold to this learner. */
export function useCourseSale(link: PageQuery) {
  const query: PageQuery = { ...link, courseId: mendIdentifier(link.courseId) }
  const course = ref<CourseSaleInfo>()
  const isFailed = ref(false)
  const isOwned = computed(() => Boolean(course.value && (course.value.courseRightSource || isJustBought(course.value))))

  /** Asks the server again how the course is sold, and whether the learner has it by now. */
  async function renew() {
    const { courseId, yearCardCourseId } = course.value ?? query
    const asked = { token: store.token, appKey: store.vuex_appkey, courseId }
    return course.value = yearCardCourseId
      ? await server.yearCardCourseInfoPayBefore({ ...asked, yearCardCourseId })
      : await server.courseInfoPayBeforeV4(asked)
  }

  async function courseInfoPayBeforeV2() {
    isFailed.value = false
    try {
      const { title } = await (course.value ? renew() : askForView(renew))
      trackEvent('course_detail', title)
    }
    catch {
      isFailed.value = true
    }
  }

  /** Sends the state before the tap; the reply contains the new one. */
  const likeCourse = oneAtATime(async () => {
    if (!store.token)
      return store.askSignIn()
    const { courseId, isFavor, totalFavorNum } = course.value!
    const { courseTotalLike = totalFavorNum, favor = isFavor ? 0 : 1 } = await server.likeCourse({ token: store.token, appKey: store.vuex_appkey, courseId, status: isFavor ? 1 : 0 }) ?? {}
    Object.assign(course.value!, { totalFavorNum: courseTotalLike, isFavor: favor })
    toast(favor === 1 ? '点赞成功' : '取消点赞')
  })

  return { course, isFailed, isOwned, renew, courseInfoPayBeforeV2, likeCourse }
}
