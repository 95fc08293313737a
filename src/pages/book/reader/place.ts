import type { Id } from '@/common/contents'
import { isSame } from '@/common/contents'
import { getStorage, getStoredList, setStorage } from '@/platform/storage'
import { learner } from '@/store/learning/records'

/** Where a learner is in a book, as this phone keeps it. */
interface ReadingPlace {
  /** Guests have none, and earlier versions did not say whose it is. */
  userId?: Id
  /** As text. */
  bookId: string
  /** Of the chapter in the book, from 0. */
  chapterIndex: number
  /** How far into the chapter, from 0 for its first page to 1 for its last. */
  progress: number
  materialId: Id
  /** The first article of the chapter that was opened first. */
  articleId: Id
  /** The part of the chapter that is read, in percent. */
  completion: number
  /** In another size, pages are not as far into the chapter. */
  text?: PageText
}

/** What stood on a page, wherever that is in other sizes. */
export interface PageText {
  articleId: Id
  /** Of its first character and its last in the article. */
  places: [number, number]
}

/** A part in percent with two decimals, rounded up. */
export const percentOf = (part: number, whole: number) => Math.min(100, Math.ceil(part * 10000 / whole) / 100)

export const fractionOf = (page: number, pages: number) => pages > 1 ? page / (pages - 1) : 0

/** The page at a fraction. What was divided before may have lost a hair. */
export const pageAt = (fraction: number, pages: number) => Math.floor((pages - 1) * fraction + 1e-6)

/** Finds the places in a book that this learner has left, or a guest. */
const isOf = (bookId: string) => (place: ReadingPlace) => isSame(place.bookId, bookId) && isSame(place.userId || learner().userId, learner().userId)

/** What a guest has left counts for a learner who has no place of their own. */
export function findPlace(bookId: string): ReadingPlace | undefined {
  const places = getStoredList<ReadingPlace>('history').filter(isOf(bookId))
  return places.filter(({ userId }) => userId).at(-1) ?? places.at(-1)
}

/** The chapter of a place in the directory, which may have changed since. Undefined past the end of a book that is shorter now. */
export function findChapter(directory: readonly { materialId: Id }[], { materialId, chapterIndex = 0 }: Partial<ReadingPlace>): number | undefined {
  const found = directory.findIndex(entry => String(entry.materialId) === String(materialId))
  return found >= 0 ? found : directory[chapterIndex] && chapterIndex
}

export function keepPlace(place: ReadingPlace, chapterName: string, chapters: number) {
  const others = getStoredList<ReadingPlace>('history').filter(other => !isOf(place.bookId)(other))
  setStorage('history', [...others, { ...place, userId: learner().userId }])
  const key = `bookstore-${place.bookId}`
  setStorage(key, {
    ...getStorage<object>(key),
    lastzj: chapterName,
    progress: (100 * (place.chapterIndex + 1) / chapters).toFixed(2),
    lasttime: Math.floor(Date.now() / 1000),
  })
}
