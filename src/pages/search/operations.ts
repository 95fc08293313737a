import type { Id } from '@/common/contents'
import type { PromotionItem } from '@/common/promotion'
import type { CourseContent } from '@/components/search/course-content'
import type { FoundCourse } from '@/components/search/course-row.vue'
import type { FoundPage, SearchedPage } from '@/components/search/operations'

/** A word that the editors recommend: what it reads, and what is searched for. */
export interface RecommendedWord { id: Id, recommendWordFront: string, recommendWord: string }

export interface Suggestion { id: Id, keyword: string }

declare module '@/common/server' {
  interface Operations {
    getHotSearhListNew: [{ type: number }, { listRecord?: ({ searchkey: string } | null)[] | null, listRecommendWord?: (RecommendedWord | null)[] | null } | null]
    getSearchAd: [{ device: string, requestSource: string }, { banners?: (PromotionItem | null)[] | null } | null]
    getRecommendWordList: [{ recommendWord: string }, (Suggestion | null)[] | null]
    /** Counts the choice of a suggestion. */
    saveRecommendWordViewRecord: [{ id: Id, token: string }, unknown]
    /** Counts the choice of a recommended word. */
    addRecommendWordRecord: [{ appKey: string, recommendId: Id, token: string }, unknown]
    /** 1 when there is something. */
    searchContent: [SearchedPage, Id | null]
    /** All courses at once. */
    searchCourseListByField: [{ keyword: string }, (FoundCourse | null)[] | null]
    searchCourseContentListByCourseIdPage: [SearchedPage & { courseId: Id }, FoundPage<CourseContent> | null]
  }
}
