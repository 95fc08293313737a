/** An entry of a list to choose from. */
export interface Choice { id: number | string, name: string }

/** For a choice that is not in the list: the entry's name, followed by the learner's own words in full-width parentheses. */
export function withOwnWords(name: string, words: string): string {
  // full-width parentheses inside the words would be read as their end
  return `${name}（${words.replace(/[（）]/g, mark => mark === '（' ? '(' : ')')}）`
}

/** Reads the learner's own words from a choice or a list of choices. */
export function ownWordsOf(names: string): string {
  return names.match(/其他[^（]*（([^）]+)）/)?.[1] ?? ''
}
