import { App } from '@capacitor/app'
import { isPhoneApp } from './device'
import { ask, openQuestion } from './dialogs'

/**
 * Another app says nothing to the one whose learner comes back by the phone's own means. `isOver` then tells whether to
 * wait no longer, which gives nothing.
 */
export async function waitForApp<Answer>(answer: Promise<Answer>, isOver: () => Promise<boolean | undefined>): Promise<Answer | undefined> {
  const end = new AbortController()
  let pause: ReturnType<typeof setTimeout> | undefined
  let leave = () => {}
  const unanswered = new Promise<undefined>(resolve => (leave = () => resolve(undefined)))
  const look = () => {
    clearTimeout(pause)
    // when they first meet, WeChat leads an iPhone back to the app for a moment
    if (!document.hidden && !end.signal.aborted)
      pause = setTimeout(async () => await isOver() && leave(), 3000)
  }
  document.addEventListener('visibilitychange', look, { signal: end.signal })
  // an Android phone with two WeChats asks which one to open, and hides nothing meanwhile
  const returning = App.addListener('resume', look)
  try {
    return await Promise.race([answer, unanswered])
  }
  finally {
    end.abort()
    clearTimeout(pause)
    returning.then(listener => listener.remove())
  }
}

/** Waits for a payment in another app. Its order must not be called off while somebody is still paying, so the learner is asked. */
export function waitForPayment<Result>(payment: Promise<Result>): Promise<Result | undefined> {
  if (!isPhoneApp)
    return payment
  let question: typeof openQuestion.value
  const answer = payment.finally(() => {
    if (openQuestion.value === question)
      openQuestion.value = undefined
  })
  return waitForApp(answer, () => {
    const isOver = ask({ title: '付款结束了吗？', message: '还没有收到付款结果', confirm: '已经结束', cancel: '还没有' })
    question = openQuestion.value
    return isOver
  })
}
