import type { Endpoints } from '../server.ts'
import type { Classic, ClassicChapter } from './classic.ts'
import { books } from '../books.ts'
import { suwen } from './suwen.ts'

const classics: Classic[] = [suwen]

// the ids say where something stands: a chapter is 1000 for each book and one for each chapter before it, an article 100 for each of these
const chapters = classics.flatMap(({ bookName, chapters }) => {
  const { id: bookId } = books.find(book => book.bookName === bookName)!
  return chapters.map((chapter, index) => ({ ...chapter, bookId, materialId: 1000 * bookId + index + 1 }))
})

const toHtml = (text: string) => text.trim().split('\n').map(line => `<p>${line}</p>`).join('')

function articlesOf({ materialId, articles }: ClassicChapter & { materialId: number }) {
  return articles.map(({ title, section = null, text }, index) => ({
    articleId: 100 * materialId + index + 1,
    materialId,
    albumId: materialId,
    albumName: section,
    materialName: title,
    conType: 0,
    content: toHtml(text),
  }))
}

const find = ({ materialId }: { materialId: number | string }) => chapters.find(chapter => chapter.materialId === Number(materialId))

export default {
  '/api/book/selectBookDirectoryList': ({ bookId }) => chapters.filter(chapter => chapter.bookId === Number(bookId))
    .map(({ title, materialId, articles }) => ({ title, materialId, conType: articles.length > 1 ? 5 : 0, conId: materialId })),
  '/api/book/getBookContentList': (params) => {
    const chapter = find(params)
    return chapter ? articlesOf(chapter) : []
  },
} satisfies Endpoints
