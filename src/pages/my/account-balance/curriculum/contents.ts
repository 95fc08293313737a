import type { CourseMaterial, LessonContents } from '@/common/contents'
import type { PageQuery } from '@/platform/pages'
import { computed, ref } from 'vue'
import { entriesOf } from '@/common/contents'
import { postToCourses } from '@/components/sales/use-quote'
import { postForCourse } from './course-sale'

type Lesson = CourseMaterial & { isYearCardCourse?: number }

/** What the course holds, to look at before it is bought. */
export function useSaleContents(query: PageQuery) {
  const courseList = ref<Lesson[]>()
  const isFailed = ref(false)
  const isYearCardCourse = computed(() => courseList.value?.[0]?.isYearCardCourse === 1)

  async function getCourseContents() {
    isFailed.value = false
    try {
      const contents = await postForCourse<{ list: Lesson[] | null } | null>(['/api/course/getCourseContentsByCourseId4AppV2', '/api/course/getYearCardCourseContents'], query)
      courseList.value = contents?.list ?? []
    }
    catch {
      isFailed.value = true
      return
    }
    // most learners look into the first lesson
    if (courseList.value[0])
      await getUserCourseInfo(courseList.value[0])
  }

  async function getUserCourseInfo(lesson: CourseMaterial) {
    const { materialId } = lesson
    lesson.list = entriesOf(await postToCourses<LessonContents>('/api/course/getUserCourseInfo4AppV2', { materialId }))
  }

  return { courseList, isFailed, isYearCardCourse, getCourseContents, getUserCourseInfo }
}
