import type { SecretEntry, Teacher, TeacherArticle } from './details.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'

interface TeacherPage { id: Id, pageNo: number, pageSize: number }

declare module '@/common/server' {
  interface Operations {
    getTeacherDetail: [{ id: Id }, Teacher | null]
    getTeacherSecretPage: [TeacherPage & { flag: number, teacherId: Id }, PageReply<SecretEntry>]
    getTeacherArticlePage: [TeacherPage, PageReply<TeacherArticle>]
  }
}
