import type { CollectedLesson } from './collection-course.vue'
import type { CollectedContent, CollectedCourse, CollectedEntry } from './kinds'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { SecretEntry } from '@/components/list/secret-row.vue'

interface ListPage { token: string, pageNo: number, pageSize: number }
interface SoughtPage extends ListPage { title: string }

declare module '@/common/server' {
  interface Operations {
    /** `flag` 0 as the server orders, 1 by popularity, 2 collected, 3 bought. An empty category stands for all of them. */
    getSecretPage: [{ pageNo: number, pageSize: number, userId?: Id, flag: number, cateId?: Id, twoCateId?: Id }, PageReply<SecretEntry>]
    /** Articles, topics or audio, by the number of their kind. */
    getUserCollectList: [SoughtPage & { type: number }, PageReply<CollectedContent>]
    getUserMedicineCollectPage: [SoughtPage, PageReply<CollectedEntry>]
    /** Courses in which something was collected. */
    getUserCollectListForApp: [SoughtPage & { type: number }, PageReply<CollectedCourse>]
    getCourseCollectTwoList: [ListPage & { courseId: Id }, PageReply<CollectedLesson>]
    getCourseAlbumBelowCollectList: [{ token: string, courseId: Id, albumId: Id, contype: number }, (CollectedLesson | null)[] | null]
  }
}
