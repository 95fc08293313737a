import type { OpenPage } from './types'
import { nextTick } from 'vue'

const openers = new WeakMap<OpenPage, HTMLElement>()

let tapped: HTMLElement | null = null

/** Hears of every tap before what is tapped does, and of every move of the focus. */
export function noteUse({ type, target }: Event) {
  tapped = type === 'click' ? (target as Element).closest<HTMLElement>('a, button') : null
}

/** The control that was used last. On iPhones, a tap leaves the focus where it was. */
export const currentControl = () => tapped?.isConnected ? tapped : document.activeElement as HTMLElement | null

/** Remembers the link or button that led away from a page. */
export function keepFocus(page: OpenPage, opener: HTMLElement | null) {
  // a text field would bring up the keyboard
  if (opener && !opener.matches('input, textarea'))
    openers.set(page, opener)
}

/** Has keys and screen readers go on there, where no control needs to be. */
export function goOnAt(place: HTMLElement) {
  place.tabIndex = -1
  place.focus({ preventScroll: true })
}

/**
 * Keys and screen readers go on where they left the page. One that has just opened begins at its heading, which says what
 * it is, unless it gives the focus to something itself.
 */
export async function giveFocus(page: OpenPage, root: HTMLElement) {
  await nextTick()
  if (!page.isVisible)
    return
  openers.get(page)?.focus({ preventScroll: true })
  openers.delete(page)
  // an item of the tab bar says by itself what it has opened
  if (page.record.isTabBar && currentControl()?.matches('[aria-current=page]'))
    return
  // the heading may come only with the content, and that late, or not at all
  for (let tries = 0; tries < 50 && page.isVisible && !root.contains(document.activeElement); tries++) {
    const heading = root.querySelector<HTMLElement>('h1:not(:empty), .failed-view p')
    if (heading)
      goOnAt(heading)
    await new Promise(resolve => setTimeout(resolve, 100))
  }
}
