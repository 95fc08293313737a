import type { Ref } from 'vue'
import type { CourseSaleInfo } from './course-sale'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { useLoad } from '@/components/page/use-load'
import { store } from '@/store'

/** The training camps for this course. Not loaded for guests. */
export function useCamps(course: Readonly<Ref<CourseSaleInfo | undefined>>) {
  return useLoad(async () => {
    const reply = await server.getTCList({ token: store.token, courseId: course.value!.courseId, pageNo: 1, pageSize: 99 }, { isDirect: true })
    return listOf(reply?.records)
  }, { isImmediate: false })
}
