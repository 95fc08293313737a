import type { Question } from './problem.vue'
import type { Message } from './use-conversation'
import type { PageReply } from '@/common/reply'

declare module '@/common/server' {
  interface Operations {
    getQuestionList: [{ pageNo: number, pageSize: number }, PageReply<Question>]
    /** The latest first. */
    getKefuList: [{ token: string, pageNo: number, pageSize: number }, PageReply<Message>]
    addKefu: [{ token: string, content: string, type: number }, unknown]
  }
}
