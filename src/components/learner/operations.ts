import type { Comment } from './comment-post.vue'
import type { HomeworkAnswer } from './homework.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { Mark } from '@/common/taps'

interface LessonHomework { token: string, courseId: string, materialId: string, appKey: string }

declare module '@/common/server' {
  interface Operations {
    /** 1 where comments may be written. */
    getAllowComment: [{ conId?: Id, courseId?: Id, courseid?: string, type?: string }, number]
    getCommentsList: [{ conId?: Id, type: number, pageNo: number, pageSize: number, token: string }, PageReply<Comment>]
    dealCommentFavour: [{ token: string, commentId: Id, status: Mark }, { totalFavour: number }]
    addComment: [{ token: string, conId: Id, type: Id, content: string, courseId?: Id }, Id]
    deleteComment: [{ commentId: Id, token?: string }, unknown]

    homeworkList: [LessonHomework & { pageNo: number, pageSize: string }, PageReply<HomeworkAnswer>]
    likeHomework: [{ token: string, homeworkId: Id, status: Mark }, { isFavor?: number, homeworkTotalLike: number }]
    removeHomework: [{ homeworkId: Id, token: string }, unknown]
  }
}
