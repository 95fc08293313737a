import type { BookPassage } from './book-passage'
import type { CourseContent } from './course-content'
import type { FoundCourse } from './course-row.vue'
import type { FoundEntry } from './entry-row.vue'
import type { FoundContent } from './found-content'
import type { Id } from '@/common/contents'
import type { SecretEntry } from '@/components/list/secret-row.vue'

/** What a page of a search is asked for. */
export interface SearchedPage { keyword: string, pageNo: number, pageSize: number }

/** A page of what the search server found, with the number of all. */
export interface FoundPage<Row> { list: Row[] | null, totalCount?: Id | null }

declare module '@/common/server' {
  interface Operations {
    searchCourseListByFieldPage: [SearchedPage, FoundPage<FoundCourse> | null]
    searchCourseContentListByFieldPage: [SearchedPage, FoundPage<CourseContent> | null]
    searchSecretListByFieldPage: [SearchedPage, FoundPage<SecretEntry> | null]
    searchMedicineListByFieldPage: [SearchedPage & { conType?: number }, FoundPage<FoundEntry> | null]
    searchBookListByFieldPage: [SearchedPage, FoundPage<BookPassage> | null]
    /** Articles, topics or audio, by the number of their kind. */
    searchListPage: [SearchedPage & { conType: number }, FoundPage<FoundContent> | null]
    /** Chosen articles, topics and audio. */
    searchListByFieldPage: [Partial<SearchedPage>, { list: FoundContent[] | null, count?: Id | null } | null]
  }
}
