import type { Id } from '@/common/contents'
import type { Facts } from '@/pages/find/discover-item'
import type { DiscoverItem } from '@/pages/find/discover-row.vue'
import { time3 } from '@/common/time'
import { kinds, labelOf, lasts, openedBy, playedBy, readBy, writtenBy } from '@/pages/find/discover-item'

/** An article, a topic or audio as the search server knows it. */
export interface FoundContent {
  businessId: Id
  title: string
  conType: number
  photo?: string
  logo?: string
  author?: string | null
  description?: string
  formatCountView?: Id
  duration?: string | null
  /** A text or, where only the day is shown, also in milliseconds. */
  publishTime?: Id | null
}

function toItem(row: FoundContent, facts: Facts): DiscoverItem {
  const { businessId: id, title, conType: kind, photo, logo } = row
  return { kind, id, title, photo: kind === kinds.article ? photo : logo, facts }
}

function factsOf({ conType, author, formatCountView, duration, publishTime }: FoundContent): Facts {
  const day = publishTime?.toString()
  switch (conType) {
    case kinds.article: return [writtenBy(author), readBy(formatCountView), day]
    case kinds.audio: return [playedBy(formatCountView), lasts(duration), day]
    default: return [openedBy(formatCountView), day]
  }
}

/** Among content of every kind. */
export function amongAll(row: FoundContent): DiscoverItem {
  return { ...toItem(row, factsOf(row)), label: row.conType === kinds.album ? undefined : labelOf(row.conType) }
}

/** Among others of its kind. */
export function amongItsKind(row: FoundContent): DiscoverItem {
  return row.conType === kinds.article
    ? toItem(row, factsOf(row))
    : { ...toItem(row, row.conType === kinds.audio ? factsOf(row) : []), description: row.description }
}

/** The day alone, as "2026-03-05". */
function dayOf(publishTime: FoundContent['publishTime']): string {
  return (typeof publishTime === 'number' ? time3(publishTime) : publishTime ?? '').slice(0, 10).replaceAll('/', '-')
}

/** Among the chosen topics and audio. */
export function amongChosen(row: FoundContent): DiscoverItem {
  const opened = { [kinds.article]: readBy, [kinds.audio]: playedBy }[row.conType] ?? openedBy
  return { ...toItem(row, [opened(row.formatCountView), dayOf(row.publishTime)]), photo: row.photo }
}
