import type { ComponentPublicInstance, Ref } from 'vue'
import { watchDebounced } from '@vueuse/core'
import { usePage } from '@/platform/pages'
import { store } from '@/store'
import { isWayHomeClear } from '@/store/launch'

type Edges = Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>

/**
 * Keeps what is seen of the home tab at rest. index.html shows it when the app starts again on the same day, before any
 * of the app's own code has run. `isAtRest` tells whether the tab looks as it will then.
 */
export function useHomePicture(shell: Readonly<Ref<ComponentPublicInstance | null>>, content: object, isAtRest: () => boolean) {
  const { page } = usePage()

  function keep() {
    const root: HTMLElement | undefined = shell.value?.$el
    // a build's styles fit its own pictures only; while developing there is no such file
    const styles = document.querySelector<HTMLLinkElement>('link[rel=stylesheet]')?.href
    const isPulled = root?.querySelector('.pulled [role=status]')
    if (!root || !styles || !page.isVisible || !store.isNetwork || !isAtRest() || isPulled || !isWayHomeClear())
      return
    const html = drawAround(root).outerHTML
    try {
      localStorage.setItem('homePicture', JSON.stringify({ html, styles, until: new Date().setHours(24, 0, 0, 0) }))
    }
    catch {
      // without a kept picture, the tab only shows a little later
      localStorage.removeItem('homePicture')
    }
  }

  // what was read meanwhile is marked when the learner comes back. After a second the pictures are there, too
  watchDebounced([content, () => page.isVisible], keep, { debounce: 1000, immediate: true })
}

/** The page within the frames around it, and the tab bar. */
function drawAround(root: HTMLElement) {
  const phone = root.closest('.phone')!
  const edges = phone.getBoundingClientRect()
  let picture = copySeen(root, edges)
  // whether there are new messages is asked anew
  picture.querySelector('.unread')?.classList.remove('unread')
  // the banners begin with the first
  picture.querySelectorAll('.dots i').forEach((dot, index) => dot.classList.toggle('current', !index))
  for (let around = root.parentElement!; ; around = around.parentElement!) {
    const frame = around.cloneNode() as Element
    frame.append(picture)
    const tabBar = around.querySelector(':scope > .tab-bar')
    if (tabBar)
      frame.append(copySeen(tabBar, edges))
    if (around === phone)
      return frame
    picture = frame
  }
}

/** A copy of what shows between these edges before anything is scrolled. */
function copySeen(element: Element, edges: Edges): Element {
  if (element instanceof SVGElement)
    return element.cloneNode(true) as Element
  const copy = element.cloneNode() as Element
  const inner = getComputedStyle(element).overflow === 'visible' ? edges : unscroll(overlap(edges, element.getBoundingClientRect()), element)
  for (const child of element.childNodes) {
    if (child instanceof Text)
      copy.append(child.data)
    else if (child instanceof Element && isSeen(child, inner))
      copy.append(copySeen(child, inner))
  }
  return copy
}

function isSeen(element: Element, edges: Edges) {
  const { top, bottom, left, right } = overlap(edges, element.getBoundingClientRect())
  return top < bottom && left < right
}

function unscroll({ top, bottom, left, right }: Edges, { scrollTop, scrollLeft }: Element): Edges {
  return { top: top - scrollTop, bottom: bottom - scrollTop, left: left - scrollLeft, right: right - scrollLeft }
}

function overlap(one: Edges, other: Edges): Edges {
  return {
    top: Math.max(one.top, other.top),
    bottom: Math.min(one.bottom, other.bottom),
    left: Math.max(one.left, other.left),
    right: Math.min(one.right, other.right),
  }
}
