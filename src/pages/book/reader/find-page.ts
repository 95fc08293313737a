import type { Chapter } from './chapters'
import type { PageText } from './place'
import type { Id } from '@/common/contents'
import type { BookArticle } from '@/pages/book/operations'
import { isSame } from '@/common/contents'
import { findWords } from './find-words'
import { pageAt } from './place'
import { pageOfPlace, readArticle } from './sheets'

/** An album's name stands above its first article. */
export const albumOf = ({ albumName }: BookArticle, previous?: BookArticle) => albumName === previous?.albumName ? undefined : albumName

/** The page at a fraction. If it shows nothing of the same text, the one on which that begins. */
export function findAgain(box: HTMLElement, chapter: Chapter, fraction: number, text?: PageText): number {
  const page = pageAt(fraction, chapter.pages.length)
  const [first, last] = text?.places.map(place => findPage(box, chapter, text.articleId, place)) ?? []
  return first === undefined || last === undefined || (first <= page && page <= last) ? page : first
}

/** The first page of the sheet on which something stands, -1 as long as that is not set. */
function findSheet({ pages }: Chapter, articleId: Id, place: number): number {
  return pages.findIndex(({ article, sheet }) => isSame(article?.articleId, articleId) && place < sheet.to)
}

function findPage(box: HTMLElement, chapter: Chapter, articleId: Id, place: number): number | undefined {
  const sheet = findSheet(chapter, articleId, place)
  return sheet < 0 ? undefined : sheet + pageOfPlace(box, chapter.pages[sheet]!.sheet, place)
}

/** Whether the text can be found in the chapter, the rest of which may still be on its way. */
export const isSet = (chapter: Chapter, { articleId, places }: PageText) => findSheet(chapter, articleId, places[1]) >= 0

/** The page on which an article begins, or the one that holds the words searched for, with their place. */
export function findArticle(box: HTMLElement, chapter: Chapter, articleId: Id, search?: string): { index: number, text?: PageText } {
  const { pages, articles } = chapter
  const first = pages.findIndex(({ article }) => isSame(article?.articleId, articleId))
  const article = pages[first]?.article
  const place = article && search ? findWords(readArticle({ ...article, albumName: albumOf(article, articles[articles.indexOf(article) - 1]) }), search) : undefined
  return place === undefined
    ? { index: Math.max(0, first) }
    : { index: findPage(box, chapter, articleId, place) ?? first, text: { articleId, places: [place, place] } }
}
