/** An entry of a list to choose from. */
export interface Choice { id: number | string, name: string }

/** What is chosen when nothing in the list fits: the entry's name, with the learner's own words in full-width parentheses. */
export function withOwnWords(name: string, words: string): string {
  // further parentheses would end them early when they are read back
  return `${name}（${words.replace(/[（）]/g, mark => mark === '（' ? '(' : ')')}）`
}

/** The learner's own words in a choice or a list of choices. */
export function ownWordsOf(names: string): string {
  return names.match(/其他[^（]*（([^）]+)）/)?.[1] ?? ''
}
