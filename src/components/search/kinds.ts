import type { Component } from 'vue'
import type { FoundPage, SearchedPage } from './operations'
import { server } from '@/common/server'
import { askGuest } from '@/common/session'
import DiscoverRow from '@/components/list/discover-row.vue'
import SecretRow from '@/components/list/secret-row.vue'
import { trackEvent } from '@/platform/statistics'
import CourseContentRow from './course-content-row.vue'
import CourseRow from './course-row.vue'
import EntryRow from './entry-row.vue'
import { amongChosen, amongEverything, amongFound } from './found-content'
import PassageRow from './passage-row.vue'

/** Where hits are listed: a few beside all other kinds, on the tab of their kind, or on a page of their own. */
export type Place = 'digest' | 'tab' | 'page'

/** A page of hits: each is what the row of its kind is given, beside the keyword. */
export interface Hits { records: object[], total: number }

/** A kind of content that is searched for. */
export interface SearchKind {
  name: string
  row: Component
  find: (page: SearchedPage, place: Place) => Promise<Hits>
}

function kind<Found>(name: string, row: Component, ask: (page: SearchedPage, place: Place) => Promise<FoundPage<Found> | null>, toRow: (found: Found, keyword: string, place: Place) => object): SearchKind {
  return {
    name,
    row,
    async find(page, place) {
      const reply = await ask(page, place)
      return { records: reply?.list?.map(found => found && toRow(found, page.keyword, place)) ?? [], total: Number(reply?.totalCount ?? 0) }
    },
  }
}

function discover(name: string, conType: number) {
  return kind(name, DiscoverRow, page => server.searchListPage({ ...page, conType }), (found, _, place) => ({
    item: place === 'digest' ? amongEverything(found) : place === 'tab' ? amongFound(found) : { ...amongFound(found, String(found.publishTime ?? '')), kind: conType },
  }))
}

export const searchKinds = {
  course: kind('课程', CourseRow, page => server.searchCourseListByFieldPage(page), course => ({ course })),
  courseContent: kind('课程内容', CourseContentRow, async (page) => {
    const reply = await server.searchCourseContentListByFieldPage(page)
    trackEvent('course_search_curriculum_content', '1')
    return reply
  }, content => ({ content })),
  chosen: kind('精品内容', DiscoverRow, async (page) => {
    const { list = null, count } = await server.searchListByFieldPage(page) ?? {}
    return { list, totalCount: count }
  }, found => ({ item: amongChosen(found) })),
  secret: kind('秘典', SecretRow, page => server.searchSecretListByFieldPage(page), entry => ({ entry, onClick: askGuest })),
  article: discover('文章', 0),
  entry: kind('医典', EntryRow, (page, place) => server.searchMedicineListByFieldPage(place === 'page' ? { ...page, conType: 0 } : page), (entry, sought, place) => ({ entry, sought, isAlone: place === 'page' })),
  passage: kind('电子书', PassageRow, page => server.searchBookListByFieldPage(page), (passage, sought, place) => ({ passage, sought, isAlone: place === 'page' })),
  topic: discover('专题', 4),
  audio: discover('音频', 5),
} satisfies Record<string, SearchKind>
