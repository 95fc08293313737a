import type { Ref } from 'vue'
import type { CourseContentItem, LessonPlace } from '@/common/contents'
import { server } from '@/common/server'
import { createToggle, isMarked } from '@/common/taps'
import { toast } from '@/platform/dialogs'
import { trackEvent } from '@/platform/statistics'
import { store } from '@/store'

/** Collects the item that plays, or takes it out of the collection. */
export function useCollect(place: Readonly<Ref<Required<LessonPlace> | undefined>>) {
  const toggle = createToggle('collectStatus', async ({ id }: CourseContentItem, status) => {
    const { courseId, materialId, albumId } = place.value!.lesson
    await server.courseCollectV2({ courseId, token: store.token, materialId, status, conId: id, albumId }, { isDirect: true, says: 'needed' })
    trackEvent('study_course_collect_video', '1')
    toast(isMarked(status) ? '收藏成功' : '取消收藏')
    return { collectStatus: status }
  })
  return () => place.value && toggle(place.value.item)
}
