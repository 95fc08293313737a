import type { Id } from '@/common/contents'
import type { OwnRecord } from '@/store/account/own-records'
import { isSame } from '@/common/contents'
import { toList } from '@/platform/storage'
import { useStored } from '@/platform/stored'

/**
 * Remembers what the learner has opened. Pages that list the same content share the marks; `key` is the storage key.
 * Those of classmates' homework and of the 秘典 library belong to all who use the phone.
 */
export function useReadMarks(key: OwnRecord | 'homeworkIndex' | 'vuRiviIndex') {
  const { value: marks, change } = useStored(key, toList<Id>)
  const isIn = (marks: Id[], id: Id) => marks.some(mark => isSame(mark, id))
  return {
    isRead: (id: Id) => isIn(marks.value, id),
    markRead: (id: Id) => isIn(marks.value, id) || change(marks => isIn(marks, id) ? marks : [...marks, id]),
  }
}
