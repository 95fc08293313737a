import type { Id } from '@/common/contents'
import type { MyComment } from '@/components/learner/operations'

declare module '@/common/server' {
  interface Operations {
    /** The record of a visit to the page for writing. */
    userCommentRecord: [object, { id?: Id } | null]

    getMyCommentReply: [{ commentId: Id, token: string }, MyComment | null]
  }
}
