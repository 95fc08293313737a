import type { InjectionKey } from 'vue'
import type { PageData } from '.'
import type { OpenPage } from './types'
import { inject, isRef, onMounted, onScopeDispose, reactive, toRaw, toRefs, watch } from 'vue'
import { getCurrentPages, isOpen, navigateBack, topPage } from './stack'

// What a page says about itself, and hears.

export const openPageKey: InjectionKey<OpenPage> = Symbol('page')

function currentPage() {
  const page = inject(openPageKey)
  if (!page)
    throw new Error('only pages and the components on them can ask for their page')
  return page
}

/** Gives a page its query, and registers the data that other pages may read and write. Its fields are declared in `PageData`. */
export function usePage<Field extends keyof PageData = never>(data?: Pick<PageData, Field>) {
  const page = currentPage()
  const live = reactive({ ...data }) as Pick<PageData, Field>
  // after a reload a page is drawn when it is seen again; until then what others write waits for it
  const waiting = toRaw(page.data)
  for (const field of Object.keys(live) as Field[]) {
    if (field in waiting && !isRef(waiting[field]))
      live[field] = waiting[field]!
  }
  // what lies on the page may have data of its own, beside the page's
  Object.assign(page.data, toRefs(live))
  return { page, query: page.query, data: live }
}

/**
 * What a page below found out for the steps above it. It is held in memory, because anybody can write an address. Where
 * nothing is held, after a reload or a link from outside, the steps are to `beginAnew`.
 */
export function useHeld<Field extends keyof PageData>(field: Field, beginAnew = () => {}): PageData[Field] | undefined {
  const held = getCurrentPages().map(({ data }) => data[field]).filter(Boolean).at(-1)
  if (!held)
    onShow(beginAnew)
  return held
}

/** Runs when the page comes to the top: after it was opened, and when it shows again. */
export function onShow(run: () => void) {
  const page = currentPage()
  onMounted(() => page.isVisible && run())
  watch(() => page.isVisible, isVisible => isVisible && run())
}

/** Runs when the page shows again, after another one lay on top. */
export function onShowAgain(run: () => void) {
  let isKnown = false
  onShow(() => {
    if (isKnown)
      run()
    isKnown = true
  })
}

/** Runs when another page comes to the top. A page that is closed is told by `onUnload` instead. */
export function onHide(run: () => void) {
  const page = currentPage()
  watch(() => page.isVisible, isVisible => !isVisible && isOpen(page) && run())
}

/** Runs at every tap on the page's item of the tab bar, the one that first opened it included. */
export function onTabItemTap(run: () => void) {
  const page = currentPage()
  watch(() => page.tabTaps, taps => taps > 0 && run(), { immediate: true })
}

/** Runs when the page is closed, before it is seen leaving. */
export function onUnload(run: () => void) {
  currentPage().hooks.unload.push(run)
}

/** While it `isDue`, the back key does this in place of closing the page. What came last lies on top, and goes first. */
export function onBackPress(isDue: () => boolean, run: () => void) {
  const { backPress } = currentPage().hooks
  const own = { isDue, run }
  backPress.unshift(own)
  onScopeDispose(() => backPress.splice(backPress.indexOf(own), 1))
}

/**
 * Leaves the page after a moment in which the learner reads what was said. The page that then shows finds `news` in
 * its data: it is to refresh itself. Nothing happens when the learner has left by then.
 */
export function useReturn(news: Partial<PageData> = { isRefresh: true }) {
  const page = currentPage()
  let timer: ReturnType<typeof setTimeout>
  page.hooks.unload.push(() => clearTimeout(timer))
  return (steps = 1, delay = 500) => {
    // whichever way the learner gets there
    const open = getCurrentPages()
    const below = open[open.indexOf(page) - steps]
    if (below)
      Object.assign(below.data, news)
    clearTimeout(timer)
    timer = setTimeout(() => topPage.value === page && navigateBack(steps), delay)
  }
}
