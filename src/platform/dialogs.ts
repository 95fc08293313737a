import { shallowRef } from 'vue'

/** The message shown at the moment; `app-notices.vue` displays it. */
export const shownToast = shallowRef('')
let toastTimer: ReturnType<typeof setTimeout>

/** Shows a short message that disappears by itself. */
export function toast(message: string, duration = 2000) {
  clearTimeout(toastTimer)
  shownToast.value = message
  toastTimer = setTimeout(() => (shownToast.value = ''), duration)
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
}

export const openQuestion = shallowRef<Question & { answer: (isConfirmed?: boolean) => void }>()

/** Asks a question. Resolves to true when the learner confirms, and to undefined when the question is closed without an answer. */
export function ask(question: Question): Promise<boolean | undefined> {
  dismissQuestion()
  return new Promise((resolve) => {
    openQuestion.value = {
      ...question,
      answer(isConfirmed) {
        openQuestion.value = undefined
        resolve(isConfirmed)
      },
    }
  })
}

/** Closes the open question. False when there is none. */
export function dismissQuestion(): boolean {
  const question = openQuestion.value
  question?.answer()
  return Boolean(question)
}

/** How many requests currently show the loading mark. */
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
