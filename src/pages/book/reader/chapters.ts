import type { Sheet } from './sheets'
import type { Id } from '@/common/contents'
import type { BookArticle, DirectoryEntry } from '@/pages/book/operations'
import { markRaw, shallowReactive } from 'vue'

/** A page of a chapter: part of a sheet of one of its articles. */
export interface BookPage {
  sheet: Sheet
  /** How many pages of the sheet stand before it. */
  shift: number
  /** Missing in a chapter without articles, which has one empty page. */
  article?: BookArticle
}

export interface Chapter {
  /** The chapter's place in the book, from 0. */
  position: number
  entry: DirectoryEntry
  articles: BookArticle[]
  /** The pages that are set so far. */
  pages: BookPage[]
  /** All pages are set. */
  isWhole: boolean
  /** Resolves once the first page is there. */
  readable: Promise<unknown>
  /** Resolves once all pages are set, rejects when the chapter could not be loaded. */
  whole: Promise<unknown>
}

interface Means {
  /** In the order of the book. */
  directory: () => DirectoryEntry[]
  load: (materialId: Id) => Promise<BookArticle[]>
  /** Sets an article page by page, a few at a time. Ends early when nobody waits for it any more. */
  set: (article: BookArticle, previous: BookArticle | undefined, isDue: () => boolean) => AsyncGenerator<BookPage[]>
}

const emptySheet: Sheet = { html: '', from: 0, to: 0, pages: 1 }

/** The chapters around the one that is read. Each is found by its own id, whenever it comes. */
export function createChapters({ directory, load, set }: Means) {
  const contents = new Map<Id, Promise<BookArticle[]>>()
  const chapters = new Map<Id, Chapter>()

  /** Begins to load a chapter when that is not done yet. One that failed is tried again. */
  function open(position: number): Chapter {
    const entry = directory()[position]!
    const { materialId } = entry
    const known = chapters.get(materialId)
    if (known)
      return known
    const chapter: Chapter = shallowReactive({ position, entry, articles: [], pages: shallowReactive([]), isWhole: false, readable: Promise.resolve(), whole: Promise.resolve() })
    chapters.set(materialId, chapter)
    let tellReadable = () => {}
    const first = new Promise<void>(resolve => (tellReadable = resolve))
    const whole = setChapter(chapter, () => chapters.get(materialId) === chapter, tellReadable)
    chapter.whole = whole
    chapter.readable = Promise.race([first, whole])
    // callers that wait for the chapter hear of its failure by themselves
    whole.catch(() => chapters.get(materialId) === chapter && chapters.delete(materialId))
    chapter.readable.catch(() => {})
    return chapter
  }

  async function setChapter(chapter: Chapter, isDue: () => boolean, tellReadable: () => void) {
    const { materialId } = chapter.entry
    if (!contents.has(materialId))
      contents.set(materialId, load(materialId))
    try {
      chapter.articles = markRaw(await contents.get(materialId)!)
    }
    catch (failure) {
      contents.delete(materialId)
      throw failure
    }
    let previous: BookArticle | undefined
    for (const article of chapter.articles) {
      for await (const pages of set(article, previous, isDue)) {
        chapter.pages.push(...pages)
        tellReadable()
      }
      if (!isDue())
        return
      previous = article
    }
    if (!chapter.pages.length)
      chapter.pages.push({ sheet: emptySheet, shift: 0 })
    chapter.isWhole = true
  }

  return {
    open,
    /** What is there of a chapter, without asking for it. */
    find: (position: number) => chapters.get(directory()[position]?.materialId ?? ''),
    /** Forgets those that are far away. */
    keepAround(position: number) {
      for (const [materialId, chapter] of chapters) {
        if (Math.abs(chapter.position - position) > 1) {
          chapters.delete(materialId)
          contents.delete(materialId)
        }
      }
    },
    /** The pages have another size: all are to be set anew. */
    resize: () => chapters.clear(),
    /** The book is opened anew. */
    clear() {
      chapters.clear()
      contents.clear()
    },
  }
}
