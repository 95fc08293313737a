import type { Ref } from 'vue'
import type { Id } from '@/common/contents'
import { ref } from 'vue'
import { isSame } from '@/common/contents'
import { getStoredList, setStorage } from '@/platform/storage'

const lists = new Map<string, Ref<Id[]>>()

/** Remembers what the learner has opened. Pages that list the same content share the marks; `key` is the storage key. */
export function useReadMarks(key: string) {
  const marks = lists.get(key) ?? ref(getStoredList<Id>(key)) as Ref<Id[]>
  lists.set(key, marks)
  const isRead = (id: Id) => marks.value.some(mark => isSame(mark, id))
  function markRead(id: Id) {
    if (isRead(id))
      return
    marks.value.push(id)
    setStorage(key, marks.value)
  }
  return { isRead, markRead }
}
