import type { CourseMaterial } from '@/common/contents'
import type { PageQuery } from '@/platform/pages'
import { computed, ref } from 'vue'
import { entriesOf } from '@/common/contents'
import { server } from '@/common/server'
import { store } from '@/store'

export type SaleLesson = CourseMaterial & { isYearCardCourse?: number }

/** The contents of a course that is not bought yet. */
export function useSaleContents(query: PageQuery) {
  const courseList = ref<SaleLesson[]>()
  const isFailed = ref(false)
  const isYearCardCourse = computed(() => courseList.value?.[0]?.isYearCardCourse === 1)

  async function getCourseContents() {
    isFailed.value = false
    try {
      const { courseId, yearCardCourseId } = query
      const contents = yearCardCourseId
        ? await server.getYearCardCourseContents({ token: store.token, courseId, yearCardCourseId }, { isDirect: true })
        : await server.getCourseContentsByCourseId4AppV2({ token: store.token, courseId }, { isDirect: true })
      courseList.value = contents?.list ?? []
    }
    catch {
      isFailed.value = true
      return
    }
    // unfold the first lesson, which most learners look at
    if (courseList.value[0])
      await getUserCourseInfo(courseList.value[0])
  }

  async function getUserCourseInfo(lesson: CourseMaterial) {
    const { materialId } = lesson
    lesson.list = entriesOf(await server.getUserCourseInfo4AppV2({ token: store.token, materialId }, { isDirect: true }))
  }

  return { courseList, isFailed, isYearCardCourse, getCourseContents, getUserCourseInfo }
}
