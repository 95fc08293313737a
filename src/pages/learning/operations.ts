import type { LearningCenter } from './center.vue'
import type { PathAd, PathCounters, PathCourse, PathHead } from './detail.vue'
import type { Id } from '@/common/contents'

interface OfPath { token: string, learningId: Id }

declare module '@/common/server' {
  interface Operations {
    courseLearningPathHead: [OfPath, PathHead]
    courseLearningPathMiddle: [OfPath, PathCounters]
    courseLearningPathAd: [OfPath, PathAd | null]
    courseLearningInfoList: [OfPath, PathCourse[] | null]
    getLearningCenter: [{ token: string }, LearningCenter]
  }
}
