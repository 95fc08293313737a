import type { Ref } from 'vue'
import type { CourseSaleInfo } from './course-sale'
import type { Id } from '@/common/contents'
import { ref, shallowRef } from 'vue'
import { server } from '@/common/server'
import { store } from '@/store'

export interface Camp {
  id: Id
  type: number
  listCover: string
  days: number
  activityTheme: string
  activityTime: string
  enterNum: number | string
  userStatus: number
  userStatusDesc: string
}

/** The training camps in which the course is studied together. Guests are not told. */
export function useCamps(course: Readonly<Ref<CourseSaleInfo | undefined>>) {
  const tcList = shallowRef<Camp[]>()
  const isFailed = ref(false)

  async function getTCList() {
    isFailed.value = false
    try {
      const { records } = await server.getTCList({ token: store.token, courseId: course.value!.courseId, pageNo: 1, pageSize: 99 }, { isDirect: true })
      tcList.value = records
    }
    catch {
      // those that are shown already will do
      isFailed.value = !tcList.value
    }
  }

  return { tcList, isFailed, getTCList }
}
