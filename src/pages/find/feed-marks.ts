import type { Id } from '@/common/contents'
import type { DiscoverItem } from '@/components/list/discover-row.vue'
import type { OwnRecord } from '@/store/account/own-records'
import { isSame } from '@/common/contents'
import { toList } from '@/platform/storage'
import { useStored } from '@/platform/stored'

/** The lists of the stored record, by the numbers of the kinds that they hold. */
const lists: Partial<Record<Id, string>> = { 0: 'articleList', 4: 'specialList', 5: 'audioList', 6: 'audioList' }

type Marks = Record<string, Id[]>

function readMarks(stored: unknown): Marks {
  return Object.fromEntries(['audioList', 'specialList', 'articleList', 'sousouList'].map(list => [list, toList((stored as Partial<Marks> | null)?.[list])]))
}

/** Remembers what the learner has opened from the feed. */
export function useFeedMarks() {
  const { value: marks, change } = useStored('findIndex' satisfies OwnRecord, readMarks)
  const isIn = (marks: Marks, { kind, id }: DiscoverItem) => Boolean(marks[lists[kind]!]?.some(mark => isSame(mark, id)))
  return {
    isRead: (item: DiscoverItem) => isIn(marks.value, item),
    markRead(item: DiscoverItem) {
      const list = lists[item.kind]
      if (list && !isIn(marks.value, item))
        change(marks => isIn(marks, item) ? marks : { ...marks, [list]: [...marks[list]!, item.id] })
    },
  }
}
