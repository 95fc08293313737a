import type { OpenPage } from './types'
import { nextTick } from 'vue'

const openers = new WeakMap<OpenPage, HTMLElement>()

/** Remembers the link or button that led away from a page. */
export function keepFocus(page: OpenPage, opener: Element | null) {
  // a text field would bring up the keyboard
  if (opener instanceof HTMLElement && !opener.matches('input, textarea'))
    openers.set(page, opener)
}

/** Keys go on from there when the page shows again. */
export async function giveFocusBack(page: OpenPage) {
  await nextTick()
  if (!page.isVisible)
    return
  openers.get(page)?.focus({ preventScroll: true })
  openers.delete(page)
}
