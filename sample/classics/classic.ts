/** A book as it can be read in the app. */
export interface Classic {
  /** As in the library. */
  bookName: string
  chapters: ClassicChapter[]
}

export interface ClassicChapter {
  title: string
  articles: ClassicArticle[]
}

export interface ClassicArticle {
  title: string
  /** The section that it belongs to, where a chapter has several. */
  section?: string
  /** One paragraph on each line. */
  text: string
}
