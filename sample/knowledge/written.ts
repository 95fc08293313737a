/** An entry as it is written down. Its other fields are those of the reply; texts have a line for each paragraph. */
export interface Written {
  name: string
  /** Names of other entries, with blanks between. It is enough that one of two names the other. */
  related?: string
  /** Trial lessons. */
  lessons?: number[]
  /** Names of e-books, with blanks between. */
  books?: string
  source?: string
  /** What lists can be narrowed down by. */
  filters?: Record<string, string[]>
  [field: string]: unknown
}

/** Lines become paragraphs, those that begin with a tag stay. */
export function toHtml(text: string) {
  return text.trim().split(/\s*\n\s*/).map(line => /^<(?!b>)/.test(line) ? line : `<p>${line}</p>`).join('')
}
