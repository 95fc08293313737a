import type { Page } from '@playwright/test'
import { expect } from './app'

declare global {
  interface Window { sound: HTMLAudioElement }
}

/** The app's audio element is not part of any page; from now on the window holds it. */
export function followSound(page: Page) {
  return page.addInitScript(() => {
    const { Audio } = window
    window.Audio = class extends Audio {
      constructor() {
        super()
        window.sound = this
      }
    }
  })
}

/** The position of the audio in seconds; undefined while there is none. */
export const position = (page: Page) => page.evaluate(() => window.sound?.paused === false ? window.sound.currentTime : undefined)
export const sounds = (page: Page, from = 0) => expect.poll(() => position(page)).toBeGreaterThan(from)
export const isSilent = (page: Page) => expect.poll(() => position(page)).toBeUndefined()
export const moveTo = (page: Page, seconds: number) => page.evaluate(seconds => void (window.sound.currentTime = seconds), seconds)

export const player = (page: Page) => page.getByRole('region', { name: '音频播放' }).last()
export const press = (page: Page, name: string) => player(page).getByRole('button', { name, exact: true }).click()
