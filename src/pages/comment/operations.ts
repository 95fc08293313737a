import type { MyComment } from './comment-app.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { Comment } from '@/components/learner/comment-post.vue'

declare module '@/common/server' {
  interface Operations {
    /** What the learner wrote on one piece of content. */
    getUserCommentList: [{ token: string, conId: Id, type?: Id, pageNo: number, pageSize: number }, PageReply<Comment>]
    /** The record of a visit to the page for writing. */
    userCommentRecord: [object, { id?: Id } | null]

    /** What the learner wrote anywhere. */
    getMyCourseCommentList: [{ token: string, pageNo: number, pageSize: number }, PageReply<MyComment>]
    getMyCommentReply: [{ commentId: Id, token: string }, MyComment | null]
  }
}
