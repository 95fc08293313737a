import type { Ref } from 'vue'
import { ref } from 'vue'
import { getStorage, setStorage } from '@/platform/storage'

type Id = number | string

const lists = new Map<string, Ref<Id[]>>()

/** What the learner has opened before. Every page that lists the same things marks the same ones; `key` is where they are kept. */
export function useReadMarks(key: string) {
  const marks = lists.get(key) ?? ref(getStorage<Id[]>(key) || []) as Ref<Id[]>
  lists.set(key, marks)
  const isRead = (id: Id) => marks.value.includes(id)
  function markRead(id: Id) {
    if (isRead(id))
      return
    marks.value.push(id)
    setStorage(key, marks.value)
  }
  return { isRead, markRead }
}
