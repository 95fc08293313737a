import type { Page } from '@playwright/test'
import { test as base, expect } from '@playwright/test'
import { time3 } from '../src/common/time'

export { expect }

const day = () => time3().split(' ')[0]

interface Options {
  /** What the phone's storage holds when the app first starts, beside consent and a guide already seen. */
  storage: Record<string, unknown>
}

/** A learner who has used the app before, on a phone of their own. An error in the console fails the test. */
export const test = base.extend<Options>({
  storage: [{}, { option: true }],

  page: async ({ page, storage }, use) => {
    const errors: string[] = []
    page.on('pageerror', error => errors.push(error.message))
    // a request that a test lets fail is no error of the app
    page.on('console', message => message.type() === 'error' && !message.text().startsWith('Failed to load resource') && errors.push(message.text()))
    await page.addInitScript((kept) => {
      if (top === window && !localStorage.length)
        Object.entries(kept).forEach(([key, value]) => localStorage.setItem(key, JSON.stringify(value)))
    }, { isPrivacy: true, launchFlag: true, openScreen: { date: day(), isOpen: true }, ...storage })
    await use(page)
    expect(errors).toEqual([])
  },
})

let lastUser = 0

/** The session of a new learner, for `storage`. */
export function signedIn(profile: Record<string, unknown> = {}) {
  const userId = Date.now() * 100 + process.pid % 10 * 10 + lastUser++
  const user = { userId, alias: '小荷', face: '', phone: '13800000000' }
  return { lifeData: { token: `token-${userId}`, userBaseInfo: user, vuex_userInfo: { ...user, ...profile } } }
}

type Fault = 'fail' | 'timeout' | 'slow' | 'none' | 'forced' | 'popup' | 'text' | number

/** Tells the sample servers how calls of this browser are to go wrong from now on, by the last part of their path. */
export async function spoil(page: Page, faults: Record<string, Fault>) {
  await page.request.get('/sample/faults', { params: faults })
}

/** The bodies of the calls to one server operation, as they go out. */
export function watchCalls(page: Page, name: string) {
  const bodies: any[] = []
  page.on('request', request => request.url().split('?')[0]!.endsWith(`/${name}`) && bodies.push(request.postDataJSON()))
  return bodies
}

/** The app has the key that its servers ask for. */
export async function isKeyed(page: Page) {
  await page.waitForFunction(() => JSON.parse(localStorage.lifeData ?? '{}').vuex_appkey)
}

/** A link from outside while the app runs. */
export async function followLink(page: Page, link: string) {
  // only then does the app listen
  await isKeyed(page)
  await page.evaluate(detail => dispatchEvent(new CustomEvent('newintent', { detail })), link)
}

/** Taps beside the open sheet, once it heeds taps. */
export async function tapBeside(page: Page) {
  await page.locator('.shield').last().waitFor({ state: 'hidden' })
  await page.mouse.click(195, 20)
}

/** Lets nothing sound before the page is touched, as browsers do outside tests. */
export async function silenceUntouched(page: Page) {
  await page.addInitScript(() => {
    let isTouched = false
    addEventListener('pointerdown', () => (isTouched = true), { capture: true })
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = function () {
      return isTouched ? play.call(this) : Promise.reject(new DOMException('', 'NotAllowedError'))
    }
  })
}
