import type { Id } from '@/common/contents'

/** What a learner has asked the editors. */
export interface SecretQuestion {
  questionTime: string
  questionTitle: string
  /** 1 once the editors have answered. */
  isMatch: number
  /** 1 when an entry of the 秘典 library answers it; else a text does. */
  replyWay?: number
  secretId?: Id
  secretName?: string
  headPortrait?: string
  teacherName?: string
  position?: string
  replyContent?: string
}

declare module '@/common/server' {
  interface Operations {
    secretUserQuestion: [{ token: string, questionTitle: string, questionDesc: string }, unknown]
    /** All of them, or with 0 or 1 those that the editors have not adopted, or have. */
    selectSecretUserQuestionList: [{ token: string, isAdopt: '' | 0 | 1 }, SecretQuestion[] | null]
  }
}
