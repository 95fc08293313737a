import type { Comment } from './comment-post.vue'
import type { HomeworkAnswer } from './homework.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { Mark } from '@/common/taps'

interface LessonHomework { token: string, courseId: string, materialId: string, appKey: string }

/** One of the learner's own comments, with what it was written on. */
export interface MyComment {
  commentId: Id
  face: string
  alias: string
  content: string
  /** 0 when this learner likes it. */
  isFavour: Mark
  countFavour: number
  /** 1 an article, 11 an entry of the 秘典 library, else an audio. A `courseId` that is not 0 goes before it. */
  type: Id
  conId: Id
  courseId?: Id
  photo?: string
  title: string
  authorname?: string
  /** How often the editors answered. */
  replyCount: number
  /** The editor's answer; lists leave it out. */
  reply?: string
  publishTime: string
}

declare module '@/common/server' {
  interface Operations {
    /** 1 where comments may be written. */
    getAllowComment: [{ conId?: Id, courseId?: Id, courseid?: string, type?: string }, number | null]
    getCommentsList: [{ conId?: Id, type: number, pageNo: number, pageSize: number, token: string }, PageReply<Comment>]
    dealCommentFavour: [{ token: string, commentId: Id, status: Mark }, { totalFavour?: number } | null]
    addComment: [{ token: string, conId: Id, type: Id, content: string, courseId?: Id }, Id]
    /** What the learner wrote on one piece of content. */
    getUserCommentList: [{ token: string, conId: Id, type?: Id, pageNo: number, pageSize: number }, PageReply<Comment>]
    /** What the learner wrote anywhere. */
    getMyCourseCommentList: [{ token: string, pageNo: number, pageSize: number }, PageReply<MyComment>]
    deleteComment: [{ commentId: Id, token?: string }, unknown]

    homeworkList: [LessonHomework & { pageNo: number, pageSize: string }, PageReply<HomeworkAnswer>]
    likeHomework: [{ token: string, homeworkId: Id, status: Mark }, { isFavor?: number, homeworkTotalLike?: number } | null]
    removeHomework: [{ homeworkId: Id, token: string }, unknown]
  }
}
