import type { Teacher, TeacherArticle } from './details.vue'
import type { TeacherCard } from './teacher.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { SecretEntry } from '@/components/list/secret-row.vue'

interface ListPage { pageNo: number, pageSize: number }
interface TeacherPage extends ListPage { id: Id }

declare module '@/common/server' {
  interface Operations {
    getTeacherPage: [ListPage, PageReply<TeacherCard>]
    getTeacherDetail: [{ id: Id }, Teacher | null]
    /** What a teacher has answered for the 秘典 library, without the entry `secretId`. */
    getTeacherSecretPage: [ListPage & { id?: Id, secretId?: Id, flag: number, teacherId: Id }, PageReply<SecretEntry>]
    getTeacherArticlePage: [TeacherPage, PageReply<TeacherArticle>]
  }
}
