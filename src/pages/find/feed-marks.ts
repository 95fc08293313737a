import type { DiscoverItem } from './discover-row.vue'
import type { Id } from '@/common/contents'
import { ref } from 'vue'
import { isSame } from '@/common/contents'
import { listOf } from '@/common/reply'
import { getStorage, setStorage } from '@/platform/storage'

/** The lists of the stored record, by the numbers of the kinds that they hold. */
const lists: Partial<Record<Id, string>> = { 0: 'articleList', 4: 'specialList', 5: 'audioList', 6: 'audioList' }

type Marks = Record<string, Id[]>

function readMarks(): Marks {
  const kept = getStorage<Partial<Marks> | null>('findIndex')
  return Object.fromEntries(['audioList', 'specialList', 'articleList', 'sousouList'].map(list => [list, listOf(kept?.[list])]))
}

const marks = ref<Marks>({})

/** Remembers what the learner has opened from the feed. */
export function useFeedMarks() {
  marks.value = readMarks()

  const isRead = ({ kind, id }: DiscoverItem) => Boolean(marks.value[lists[kind]!]?.some(mark => isSame(mark, id)))

  function markRead(item: DiscoverItem) {
    const list = lists[item.kind]
    if (!list || isRead(item))
      return
    const kept = readMarks()
    marks.value = { ...kept, [list]: [...kept[list]!, item.id] }
    setStorage('findIndex', marks.value)
  }

  return { isRead, markRead }
}
