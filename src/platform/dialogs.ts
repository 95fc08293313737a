import { shallowRef } from 'vue'

/** What the app is telling the learner just now; the app's own view shows it. */
export const shownToast = shallowRef('')
let toastTimer: ReturnType<typeof setTimeout>

/** A short message that goes by itself. */
export function toast(message: string, duration = 2000) {
  clearTimeout(toastTimer)
  shownToast.value = message
  toastTimer = setTimeout(() => (shownToast.value = ''), duration)
}

/** Says what is wrong unless `isRight`. A form asks for one thing after another with it. */
export function check(isRight: unknown, message: string): boolean {
  if (!isRight)
    toast(message)
  return Boolean(isRight)
}

export interface Question {
  /** Stands above the text. */
  picture?: string
  title?: string
  message: string
  confirm?: string
  /** An empty text leaves one button. */
  cancel?: string
  /** Confirming costs the learner something, so the other answer stands out. */
  isRisky?: boolean
}

export const openQuestion = shallowRef<Question & { answer: (isConfirmed?: boolean) => void }>()

/** Resolves to true when the learner confirms, and to undefined when the question goes without an answer. */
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

/** Takes away the question that is open. False when there is none. */
export function dismissQuestion(): boolean {
  const question = openQuestion.value
  question?.answer()
  return Boolean(question)
}

/** How many requests have kept the learner waiting. */
export const waiting = shallowRef(0)

/** Shows the loading mark once `delay` has passed, until the returned function is called. */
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
