import type { OpenPage } from './pages'
import { shallowReactive, shallowRef } from 'vue'

/** The message shown at the moment; `app-notices.vue` displays it. */
export const shownToast = shallowRef('')
interface Toast { message: string, duration: number }

/** How long a message stands at least, so that it can be read before the next one. */
const readingTime = 1200
let nextToasts: Toast[] = []
let shownSince = 0
let toastTimer: ReturnType<typeof setTimeout>

/** Shows a short message that disappears by itself. Messages wait for one another. */
export function toast(message: string, duration = 2000) {
  if (!shownToast.value || (shownToast.value === message && !nextToasts.length))
    return showToast({ message, duration })
  nextToasts = [...nextToasts.filter(next => next.message !== message), { message, duration }]
  clearTimeout(toastTimer)
  toastTimer = setTimeout(showNextToast, shownSince + readingTime - performance.now())
}

function showToast({ message, duration }: Toast) {
  shownToast.value = message
  shownSince = performance.now()
  clearTimeout(toastTimer)
  toastTimer = setTimeout(showNextToast, nextToasts.length ? readingTime : duration)
}

function showNextToast() {
  const next = nextToasts.shift()
  if (next)
    showToast(next)
  else
    shownToast.value = ''
}

/** Takes back what was just said, because it has turned out otherwise. */
export function takeBackToasts() {
  nextToasts = []
  showNextToast()
}

/** Shows the message unless `isRight`, and returns `isRight`. Forms chain these checks with `&&`. */
export function check(isRight: unknown, message: string): boolean {
  if (!isRight)
    toast(message)
  return Boolean(isRight)
}

export interface Question {
  /** The address of a picture above the text. */
  picture?: string
  title?: string
  message: string
  confirm?: string
  /** An empty text leaves only the confirm button. */
  cancel?: string
  /** Confirming loses or deletes something, so the cancel button is emphasised. */
  isRisky?: boolean
  /** False lets a tap beside the question close it. */
  isFirm?: boolean
}

/** What is being asked; the app's own view shows it. */
export const openQuestion = shallowRef<Question & { id: number, answer: (isConfirmed?: boolean) => void }>()
let lastQuestion = 0

/** Asks a question. Resolves to true when the learner confirms, and to undefined when the question is closed without an answer. */
export function ask(question: Question): Promise<boolean | undefined> {
  openQuestion.value?.answer()
  return new Promise(answer => (openQuestion.value = { ...question, id: ++lastQuestion, answer }))
}

/** Says something that the learner has to have read before going on. */
export const tell = (message: string) => ask({ message, confirm: '我知道了', cancel: '', isFirm: false })

interface OpenSheet {
  page: OpenPage
  place?: string
  /** Closes it if it may be closed, and tells whether the back key has thereby done its work. */
  dismiss: () => boolean
}

/** All that covers a page, in the order in which it opened. */
export const openSheets = shallowReactive<OpenSheet[]>([])

export function topSheet(page?: OpenPage): OpenSheet | undefined {
  return openSheets.filter(sheet => sheet.page === page).at(-1)
}

/** The back key and Escape meet what lies on top of the page that the learner sees. */
export function dismissSheet(): boolean {
  return openSheets.filter(({ page }) => page.isVisible).at(-1)?.dismiss() ?? false
}

/** How many requests have kept the learner waiting. */
export const waiting = shallowRef(0)

/** Shows the loading mark after `delay`, until the returned function is called. */
export function showWaiting(delay: number): () => void {
  let isCounted = false
  const timer = setTimeout(() => {
    isCounted = true
    waiting.value++
  }, delay)
  return () => {
    clearTimeout(timer)
    if (isCounted)
      waiting.value--
    isCounted = false
  }
}
