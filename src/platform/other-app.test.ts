import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openQuestion } from './dialogs'
import { waitForApp, waitForPayment } from './other-app'

/** What Android tells an app that was covered, but never hidden. */
let resume = () => {}
vi.mock('./device', () => ({ isPhoneApp: true }))
vi.mock('@capacitor/app', () => ({ App: {
  async addListener(_: 'resume', run: () => void) {
    resume = run
    return { remove() {} }
  },
} }))

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false }))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** The learner leaves the app, and comes back by the home screen for so long. */
async function comeBack(time: number) {
  for (const hidden of [true, false]) {
    Object.assign(document, { hidden })
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await vi.advanceTimersByTimeAsync(time)
}

it('waits for an answer until the learner is back to stay', async () => {
  let say = (_: string) => {}
  const ask = () => waitForApp(new Promise<string>(resolve => (say = resolve)), async () => true)
  const first = ask()
  // the other app has only led them through
  await comeBack(2000)
  await comeBack(2000)
  say('c1')
  expect(await first).toBe('c1')

  const second = ask()
  await comeBack(3000)
  expect(await second).toBeUndefined()

  const third = ask()
  resume()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await third).toBeUndefined()
})

it('asks whether a payment is over, and takes the question back when the answer comes', async () => {
  let pay = (_: string) => {}
  const first = waitForPayment(new Promise<string>(resolve => (pay = resolve)))
  await comeBack(3000)
  openQuestion.value!.answer(false)
  await comeBack(3000)
  expect(openQuestion.value).toBeDefined()
  pay('paid')
  expect(await first).toBe('paid')
  expect(openQuestion.value).toBeUndefined()
  // nobody is asked about it later
  resume()
  await comeBack(3000)
  expect(openQuestion.value).toBeUndefined()

  const second = waitForPayment(new Promise(() => {}))
  await comeBack(3000)
  openQuestion.value!.answer(true)
  expect(await second).toBeUndefined()
})
