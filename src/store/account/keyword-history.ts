import type { OwnRecord } from './own-records'
import { computed } from 'vue'
import { toList } from '@/platform/storage'
import { useStored } from '@/platform/stored'

/** How many words a list holds. */
const most = 5

/**
 * What the learner has searched for, newest first. `key` is the storage key. A search with several tabs keeps a list for
 * each of them under one key: `tab` is the one that is meant, of so many `tabs`.
 */
export function useKeywordHistory(key: OwnRecord, { tab = 0, tabs = 0 } = {}) {
  const { value, change } = useStored(key, stored => stored)
  const wordsOf = (stored: unknown, index = tab) => toList<string>(tabs ? toList(stored)[index] : stored)

  function keep(update: (words: string[]) => string[]) {
    change((stored) => {
      const changed = update(wordsOf(stored))
      return tabs ? Array.from({ length: tabs }, (_, index) => index === tab ? changed : wordsOf(stored, index)) : changed
    })
  }

  return {
    words: computed(() => wordsOf(value.value)),
    /** A word that is there already keeps its place. */
    add: (word: string) => keep(words => words.includes(word) ? words : [word, ...words].slice(0, most)),
    clear: () => keep(() => []),
  }
}
