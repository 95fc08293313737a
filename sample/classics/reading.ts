import type { Endpoints, Learner } from '../server.ts'
import type { ClassicChapter } from './classic.ts'
import { books } from '../books.ts'
import { profileOf } from '../profile.ts'
import { Refusal } from '../server.ts'
import { classics } from './classics.ts'

// the ids say where something stands: a chapter is 1000 for each book and one for each chapter before it, an article 100 for each of these
export const chapters = classics.flatMap(({ bookName, chapters }) => {
  const { id: bookId } = books.find(book => book.bookName === bookName)!
  return chapters.map((chapter, index) => ({ ...chapter, bookId, materialId: 1000 * bookId + index + 1 }))
})

export function articlesOf({ materialId, articles }: ClassicChapter & { materialId: number }) {
  return articles.map(({ title, section = null, content }, index) => ({
    articleId: 100 * materialId + index + 1,
    materialId,
    albumId: materialId,
    albumName: section,
    materialName: title,
    conType: 0,
    content,
  }))
}

const readableNames = new Intl.ListFormat('zh').format(classics.map(({ bookName }) => `《${bookName}》`))

const isMissing = (id: number) => chapters.every(({ bookId }) => bookId !== id)

/** What is said of a book that has no text yet. */
export const noteOn = (id: number) => isMissing(id) ? `正文还在整理，没有放进来。现在能读的，是${readableNames}。` : ''

/** Of most books the app has no text yet, only what they are about. */
const summaries = books.filter(({ id }) => isMissing(id)).map(({ id, bookName, description }) => ({
  bookId: id,
  materialId: 1000 * id + 1,
  title: '提要',
  articles: [{ title: bookName, content: `<p>${description}</p><p>${noteOn(id)}</p>` }],
}))
const readable = [...chapters, ...summaries]

const find = ({ materialId }: { materialId: number | string }) => readable.find(chapter => chapter.materialId === Number(materialId))

/** Some books are for members: the app says so before it opens them, but not on every way to them. */
function checkMembership(bookId: number | string, learner: Learner) {
  const vipType = books.find(({ id }) => id === Number(bookId))?.vipType
  const { isVip, isSecretVip, yearCard } = profileOf(learner)
  const isOpen = vipType === 1 ? isVip === 1 : vipType !== 2 || isSecretVip === 1 || Boolean(yearCard)
  if (!isOpen)
    throw new Refusal(642, `该电子书仅限${vipType === 1 ? '青穹' : '秘典'}会员阅读喔！`)
}

export function directoryOf(bookId: number | string, learner: Learner) {
  checkMembership(bookId, learner)
  return readable.filter(chapter => chapter.bookId === Number(bookId))
    .map(({ title, materialId, articles }) => ({ title, materialId, conType: articles.length > 1 ? 5 : 0, conId: materialId }))
}

export default {
  '/api/book/selectBookContentDirectoryList': (params) => {
    const chapter = find(params)
    const articles = chapter ? articlesOf(chapter) : []
    return [...new Set(articles.map(({ albumName }) => albumName))].flatMap((section, index): object[] => {
      const own = articles.filter(({ albumName }) => albumName === section).map(({ articleId, materialName: title }) => ({ articleId, title }))
      return section ? [{ chapterId: index + 1, title: '', chapterName: section, chapter: own }] : own.map(article => ({ chapterId: 0, ...article }))
    })
  },
  '/api/book/getBookContentList': (params) => {
    const chapter = find(params)
    return chapter ? articlesOf(chapter) : []
  },
} satisfies Endpoints
