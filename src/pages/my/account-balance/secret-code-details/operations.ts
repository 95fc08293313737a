import type { SecretDetail } from './secret-code-item.vue'
import type { Id } from '@/common/contents'
import type { Mark } from '@/common/taps'
import type { Comment } from '@/components/learner/comment-post.vue'

/** How a list was made, and so what follows in it. */
export interface ReadingOrder {
  /** 0 as the server orders, 1 by popularity, 2 collected, 3 bought, 4 of a teacher, 5 of a resource. */
  flag: Id
  /** An empty text stands for all of them. */
  cateId?: Id
  teacherId: Id
  resourceId?: Id
}

interface Reader { userId?: Id, isSecretVip?: number }

declare module '@/common/server' {
  interface Operations {
    getSecretDetail: [Reader & { secretId: Id }, SecretDetail | null]
    getPreOrNextSecret: [ReadingOrder & { secretId: Id, userId?: Id, token: string }, { nextSecretId?: Id | null } | null]
    /** Gives the id of this reading. */
    secretAddViewCount: [Reader & { secretId: Id }, Id]
    /** `playProcess` is the part that was heard in percent, `duration` the place in seconds. */
    secretPlayProgress: [{ secretId: Id, playProcess: number, duration: number, userId?: Id, alias?: string }, unknown]
    dealUseful: [{ secretId: Id, token: string, status: Mark }, { totalUseful?: number } | null]
    secretDealCollect: [{ secretId: Id, token: string, status: Mark }, { isCollect?: Mark, totalCollect?: number } | null]
    getSecretCommentsList: [{ conId: Id, token: string }, Comment[] | null]
  }
}
