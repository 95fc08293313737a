import type { CourseMaterial } from '@/common/contents'
import type { PageQuery } from '@/platform/pages'
import { computed, watch } from 'vue'
import { mendIdentifier } from '@/common/cipher'
import { entriesOf } from '@/common/contents'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { useLoad } from '@/components/page/use-load'
import { store } from '@/store'

export type SaleLesson = CourseMaterial & { isYearCardCourse?: number }

/** The contents of a course that is not bought yet. */
export function useSaleContents(query: PageQuery) {
  const list = useLoad(async () => {
    const { yearCardCourseId } = query
    const courseId = mendIdentifier(query.courseId)
    const reply = yearCardCourseId
      ? await server.getYearCardCourseContents({ token: store.token, courseId, yearCardCourseId })
      : await server.getCourseContentsByCourseId4AppV2({ token: store.token, courseId })
    return listOf(reply?.list)
  })
  const isYearCardCourse = computed(() => list.data?.[0]?.isYearCardCourse === 1)

  // most learners look into the first lesson
  watch(() => list.data?.[0], first => first && getUserCourseInfo(first))

  async function getUserCourseInfo(lesson: CourseMaterial) {
    const { materialId } = lesson
    lesson.list = entriesOf(await server.getUserCourseInfo4AppV2({ token: store.token, materialId }))
  }

  return { list, isYearCardCourse, getUserCourseInfo }
}
