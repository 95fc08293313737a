import { readonly, ref } from 'vue'
import { getStoredList, setStorage } from '@/platform/storage'

/** How many words a list holds. */
const most = 5

/**
 * What the learner has searched for, newest first. `key` is the storage key. A search with several tabs keeps a list for
 * each of them under one key: `tab` is the one that is meant, of so many `tabs`.
 */
export function useKeywordHistory(key: string, { tab = 0, tabs = 0 } = {}) {
  const words = ref(getStoredList<string>(key))
  if (tabs)
    words.value = listsOf(key, tabs)[tab]!

  function keep(changed: string[]) {
    words.value = changed
    // the other tabs may have changed theirs
    setStorage(key, tabs ? listsOf(key, tabs).map((list, index) => index === tab ? changed : list) : changed)
  }

  return {
    words: readonly(words),
    /** A word that is there already keeps its place. */
    add: (word: string) => words.value.includes(word) || keep([word, ...words.value].slice(0, most)),
    clear: () => keep([]),
  }
}

function listsOf(key: string, tabs: number): string[][] {
  const kept = getStoredList<string[]>(key)
  return Array.from({ length: tabs }, (_, tab) => Array.isArray(kept[tab]) ? kept[tab] : [])
}
