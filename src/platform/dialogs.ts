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

export interface Question {
  title?: string
  message: string
  confirm?: string
  /** An empty text leaves one button. */
  cancel?: string
}

export const openQuestion = shallowRef<Question & { answer: (isConfirmed: boolean) => void }>()

/** Resolves to true when the learner confirms. */
export function ask(question: Question): Promise<boolean> {
  openQuestion.value?.answer(false)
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

/** How many requests have kept the learner waiting. */
export const waiting = shallowRef(0)

/** Counts as waiting once `delay` has passed, until the returned function is called. */
export function waitAfter(delay: number): () => void {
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
