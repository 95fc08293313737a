import type { OwnHomework } from './homework.vue'
import type { Id } from '@/common/contents'

interface LessonHomework { token: string, courseId: string, materialId: string, appKey: string }

declare module '@/common/server' {
  interface Operations {
    myHomeworkList: [LessonHomework, { records: OwnHomework[] }]
    createHomeworkApp: [LessonHomework & { content: string }, { id: Id, toast?: string }]
    /** The record of a visit to the homework page. */
    courseHomeworkRecord: [object, { id?: Id } | null]
  }
}
