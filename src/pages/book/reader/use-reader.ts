import type { BookPage, Chapter } from './chapters'
import type { Geometry } from './geometry'
import type { PageText } from './place'
import type { Id } from '@/common/contents'
import type { DirectoryEntry } from '@/pages/book/operations'
import { until } from '@vueuse/core'
import { onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { afterPaint } from '@/platform/screen'
import { store } from '@/store'
import { learner } from '@/store/learning/records'
import { createChapters } from './chapters'
import { albumOf, findAgain, findArticle, isSet } from './find-page'
import { findChapter, findPlace, fractionOf, keepPlace, percentOf } from './place'
import { createReports } from './reports'
import { placesOfPage, readArticle, setSheets } from './sheets'

/** One page on, or back. */
export type Step = 1 | -1

/** What the learner sees. */
interface View {
  chapter: Chapter
  /** The page, from 0. */
  index: number
  /** The column for which the chapter was set. */
  geometry: Geometry
  /** Pages turned since the reader opened, back and forth. */
  turned: number
  /** How the learner came here, if by a turn. */
  step?: Step
  /** The learner is where they were, after a restart or in another size. */
  isKept?: boolean
}

/** Where a chapter is opened. Without more, at its first page. */
export interface Target {
  progress?: number
  /** What the learner is to find there again, where the progress is not exact. */
  text?: PageText
  articleId?: Id
  /** Words in that article. */
  search?: string
  isKept?: boolean
}

/** Where a book is opened. */
export type OpeningTarget = Target & {
  /** The chapter of the article. */
  materialId?: Id
}

interface Screen {
  /** Undefined until the window has been measured. */
  geometry: () => Geometry | undefined
  /** Laid out like a page, and out of sight. */
  box: () => HTMLElement
}

const names = { '1': '下一章', '-1': '上一章' }

/** Lets the learner's finger in between. */
const pause = () => new Promise(resolve => setTimeout(resolve))
const painted = () => new Promise<void>(afterPaint)

export function useReader(bookId: string, { geometry, box }: Screen) {
  const directory = shallowRef<DirectoryEntry[]>([])
  const view = shallowRef<View>()
  const reports = createReports(bookId)
  /** Of the last page that the learner turned to: other sizes of the text keep to it. */
  let progress = 0
  /** What stands on that page, once another size may come. */
  let pageText: PageText | undefined
  /** Of the first chapter in this visit. */
  let firstArticleId: Id | undefined
  /** What was last asked for; whatever arrives for an earlier wish is dropped. */
  let wish = 0
  /** What a turn or a jump waits for, in words. */
  const waitingFor = shallowRef('')
  /** What could not be opened. */
  const failure = shallowRef<HttpFailure | Error>()
  const fail = (reason: Error) => (failure.value = reason)

  const chapters = createChapters({
    directory: () => directory.value,
    load: async materialId => listOf(await server.getBookContentList({ token: store.token, materialId }, { says: 'needed' })),
    async* set(article, previous, isDue) {
      const text = readArticle({ ...article, albumName: albumOf(article, previous) })
      for (const sheet of setSheets(box(), text)) {
        yield Array.from({ length: sheet.pages }, (_, shift): BookPage => ({ sheet, shift, article }))
        // the page that somebody waits for is painted first
        await (sheet.from || previous ? pause() : painted())
        if (!isDue())
          return
      }
    },
  })
  onScopeDispose(chapters.clear)

  /** The chapters on both sides, as far as they have been asked for. */
  const around = shallowReactive<{ [step in Step]?: Chapter }>({})

  /** The page on one side: undefined while it is not there yet, null at the ends of the book. */
  function beside(step: Step): { chapter: Chapter, index: number } | undefined | null {
    if (!view.value)
      return
    const { chapter, index } = view.value
    if (chapter.pages[index + step])
      return { chapter, index: index + step }
    if (step === 1 && !chapter.isWhole)
      return
    if (!directory.value[chapter.position + step])
      return null
    const next = around[step]
    if (step === 1 ? next?.pages.length : next?.isWhole)
      return { chapter: next!, index: step === 1 ? 0 : next!.pages.length - 1 }
  }

  function show(chapter: Chapter, index: number, { step, isKept }: Pick<View, 'step' | 'isKept'> = {}) {
    const { turned = 0 } = view.value ?? {}
    const isNew = chapter !== view.value?.chapter
    wish++
    waitingFor.value = ''
    if (isNew) {
      around[1] = chapters.find(chapter.position + 1)
      around[-1] = chapters.find(chapter.position - 1)
    }
    view.value = { chapter, index, geometry: geometry()!, turned: turned + (step ?? 0), step, isKept }
    if (!isKept)
      pageText = undefined
    if (!isKept && !index)
      progress = 0
    reports.enterChapter(chapter.entry.materialId)
    keepRecord(view.value)
  }

  /** Keeps and reports the page that is read, once it is known how many there are. */
  async function keepRecord(shown: View) {
    const { chapter, index } = shown
    await chapter.whole.catch(() => {})
    if (view.value !== shown || !chapter.isWhole)
      return
    for (const step of [1, -1] as const)
      openBeside(step)
    chapters.keepAround(chapter.position)
    const { pages, articles } = chapter
    if (!shown.isKept)
      progress = fractionOf(index, pages.length)
    firstArticleId ??= articles[0]?.articleId
    const { article } = pages[index]!
    if (article) {
      const own = pages.filter(page => page.article === article)
      reports.readPage(article, percentOf(own.indexOf(pages[index]!) + 1, own.length))
    }
    keepPosition(shown)
  }

  function keepPosition({ chapter: { pages, position, entry, isWhole }, index }: View) {
    keepPlace({
      bookId,
      chapterIndex: position,
      progress,
      materialId: entry.materialId,
      articleId: firstArticleId ?? '',
      completion: isWhole ? percentOf(index + 1, pages.length) : 0,
      text: pageText,
    }, entry.title, directory.value.length)
  }

  /** Asks for the chapter on one side, once more if it has failed. */
  function openBeside(step: Step) {
    const position = view.value!.chapter.position + step
    if (directory.value[position])
      around[step] = chapters.open(position)
    return around[step]!
  }

  /** Begins the jump that is waited for once more. */
  let repeat: (() => Promise<void>) | undefined

  /** Waits for something, unless the learner wishes for something else meanwhile. */
  async function waitFor(promise: Promise<unknown>, what: string, again?: typeof repeat): Promise<boolean> {
    const own = ++wish
    repeat = again
    waitingFor.value = what
    try {
      await promise
      return own === wish
    }
    catch (reason) {
      if (own === wish && !view.value)
        throw reason
      if (own === wish)
        toast(reason instanceof HttpFailure ? '没有加载出来，请再试一次' : '这一章打不开')
      return false
    }
    finally {
      if (own === wish) {
        waitingFor.value = ''
        repeat = undefined
      }
    }
  }

  async function turn(step: Step) {
    if (!view.value || waitingFor.value)
      return
    let next = beside(step)
    if (next === undefined) {
      const { chapter } = view.value
      const isInside = step === 1 && !chapter.isWhole
      const isThere = isInside
        // the rest of a long chapter takes its time
        ? waitFor(Promise.race([until(() => beside(step) !== undefined).toBe(true), chapter.whole]), '加载中')
        : waitFor(openBeside(step)[step === 1 ? 'readable' : 'whole'], `正在准备${names[step]}`)
      if (!await isThere)
        return
      next = beside(step)
    }
    if (next)
      show(next.chapter, next.index, { step })
    else if (step === 1)
      toast('已到最后一页')
  }

  /** To the first page of the chapter on one side. */
  async function turnChapter(step: Step) {
    const position = (view.value?.chapter.position ?? 0) + step
    if (!directory.value[position])
      return toast(step === 1 ? '已经是最后一章了' : '这是第一章')
    if (!waitingFor.value)
      await goToChapter(position, {}, `正在准备${names[step]}`)
  }

  /** Settles once the page is there at which the chapter opens: a long one takes seconds to be set. */
  function readyFor({ progress, text, articleId }: Target, chapter: Chapter): Promise<unknown> {
    if (articleId === undefined && text)
      return Promise.race([until(() => isSet(chapter, text)).toBe(true), chapter.whole])
    return articleId === undefined && !progress ? chapter.readable : chapter.whole
  }

  async function goToChapter(position: number, target: Target = {}, what = '加载中') {
    const { progress: fraction = 0, text, articleId, search, isKept } = target
    const chapter = chapters.open(position)
    if (!await waitFor(readyFor(target, chapter), what, () => goToChapter(position, target, what)))
      return
    const found = articleId === undefined ? { index: findAgain(box(), chapter, fraction, text) } : findArticle(box(), chapter, articleId, search)
    show(chapter, found.index, { isKept })
    // what was searched for stays in sight in other sizes
    pageText ??= found.text
  }

  // the learner has chosen another size, or turned the phone, maybe while a chapter was coming
  watch(geometry, () => {
    if (!repeat && !view.value)
      return
    keepText()
    chapters.resize()
    const again = repeat?.() ?? goToChapter(view.value!.chapter.position, { progress, text: pageText, isKept: true })
    again.catch(fail)
  })

  // a learner who signs in above the book goes on at their own place, unless they have turned pages as a guest
  watch(() => learner().userId, (_, before) => {
    if (before)
      view.value = undefined
    else if (view.value && !view.value.isKept)
      keepPosition(view.value)
  }, { flush: 'sync' })

  function keepText() {
    const { chapter, index } = view.value ?? {}
    const { article, sheet, shift } = chapter?.pages[index!] ?? {}
    if (!article || pageText)
      return
    const places = placesOfPage(box(), sheet!, shift!)
    // Safari gives nothing a place any more while the learner leaves the site
    if (places[0] <= places[1])
      pageText = { articleId: article.articleId, places }
  }

  /** The learner leaves the book, and may choose another size before the next visit. */
  function rest() {
    reports.pause()
    if (!view.value)
      return
    keepText()
    keepPosition(view.value)
  }

  /** Opens the book where it was left, or at an article. */
  async function open({ materialId, ...target }: OpeningTarget = {}) {
    failure.value = undefined
    try {
      const list = listOf(await server.selectBookDirectoryList({ token: store.token, bookId, sortType: 1 }))
      if (!list.length)
        throw new Error('a book without chapters')
      chapters.clear()
      directory.value = list
      await until(geometry).toBeTruthy()
      const place = findPlace(bookId)
      const position = findChapter(list, { ...place, ...target.articleId !== undefined && { materialId } })
      if (target.articleId !== undefined || position === undefined)
        return await goToChapter(position ?? 0, target)
      progress = place?.progress ?? 0
      pageText = place?.text
      await goToChapter(position, { progress, text: pageText, isKept: true })
    }
    catch (reason) {
      fail(reason as Error)
    }
  }

  return { directory, view, waitingFor, failure, beside, turn, turnChapter, goToChapter, open, rest, resume: reports.resume }
}
