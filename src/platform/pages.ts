import type { Component, ComputedRef, InjectionKey, Reactive } from 'vue'
import { computed, inject, onMounted, onScopeDispose, reactive, shallowReactive, shallowRef, toRefs, watch } from 'vue'
import { dismissQuestion } from './dialogs'
import { formatQuery, parseLink, toTexts } from './links'

/** A page of the page table: where it lives and how its window behaves. */
export interface PageRecord {
  path: string
  load: () => Promise<{ default: Component }>
  /** Window title, and the title bar's text until the page gives another. */
  title?: string
  /** Reached by switching tab; shows the tab bar. */
  isTabBar?: boolean
  /** At the bottom of the stack: the back key leaves the app. */
  isQuit?: boolean
  /** Opened in a browser from the web site, never by the app. */
  isWeb?: boolean
  /** Embeds the native video player. */
  isNative?: boolean
  scrollIndicator?: false
  disableScroll?: true
  bounce?: true
  keyboard?: 'resize'
  orientation?: 'auto'
}

export type PageQuery = Readonly<Partial<Record<string, string>>>
export type QueryValue = string | number | boolean | null | undefined

/** A page that is open, seen by itself and by other pages. */
export interface OpenPage {
  readonly id: number
  /** Without a leading slash, as in the page table. */
  readonly path: string
  readonly query: PageQuery
  /** The address that opens this page again. */
  readonly url: string
  readonly record: PageRecord
  /** What the page registered with `usePage`; others may read and write it. */
  data: Record<string, any>
  title: string
  /** On top of the stack. */
  isVisible: boolean
  /** How it came, and whether it is on its way out. */
  motion: 'none' | 'enter' | 'leave'
  /** Off while the page keeps the left edge for itself. */
  swipeBack: boolean
  /** How often its item of the tab bar was tapped. */
  tabTaps: number
  readonly hooks: { unload: (() => void)[], backPress: (() => boolean | void)[] }
}

let table = new Map<string, PageRecord>()
let homePath = ''
let lastId = 0

const stack = shallowRef<readonly OpenPage[]>([])
const tabs = shallowReactive(new Map<string, OpenPage>())
const leaving = shallowReactive(new Set<OpenPage>())
export const isTabBarShown = shallowRef(true)

export const topPage: ComputedRef<OpenPage | undefined> = computed(() => stack.value.at(-1))
export const tabPages = computed(() => [...tabs.values()])
/** Everything above the tabs, in the order it lies; pages that slide away stay on top. */
export const stackPages = computed(() => [...stack.value.filter(page => !page.record.isTabBar), ...leaving])
export const isTabCovered = computed(() => !topPage.value?.record.isTabBar)

/** The open pages from the bottom to the top. */
export function getCurrentPages(): readonly OpenPage[] {
  return stack.value
}

function createPage(record: PageRecord, query: PageQuery, motion: OpenPage['motion'], id = ++lastId): OpenPage {
  lastId = Math.max(lastId, id)
  return shallowReactive({
    id,
    path: record.path,
    query,
    url: `/${record.path}${formatQuery(query)}`,
    record,
    data: reactive({}),
    title: record.title ?? '',
    isVisible: false,
    motion,
    swipeBack: true,
    tabTaps: 0,
    hooks: { unload: [], backPress: [] },
  })
}

function openTab(record: PageRecord, id?: number) {
  const page = tabs.get(record.path) ?? createPage(record, {}, 'none', id)
  tabs.set(record.path, page)
  return page
}

const isOpen = (page: OpenPage) => stack.value.includes(page) || tabs.get(page.path) === page

function setStack(next: readonly OpenPage[], motion: 'slide' | 'none') {
  const before = stack.value
  const wasTop = topPage.value
  stack.value = next
  for (const page of before.filter(page => !isOpen(page))) {
    page.isVisible = false
    page.hooks.unload.forEach(run => run())
    // only the page the learner looks at is seen leaving
    if (motion === 'slide' && page === wasTop) {
      page.motion = 'leave'
      leaving.add(page)
    }
  }
  for (const page of next)
    page.isVisible = page === next.at(-1)
  for (const page of tabs.values())
    page.isVisible = page === next.at(-1)
}

/** Called by the view when a page has slid away. */
export function discardPage(page: OpenPage) {
  leaving.delete(page)
}

/** Ends what an open page has begun, so that it can begin anew. */
export function clearPage({ hooks }: OpenPage) {
  hooks.unload.splice(0).forEach(run => run())
  hooks.backPress.length = 0
}

// ---- the browser's history mirrors the stack: one entry for each open page ----

interface HistoryState { pages: { id: number, url: string }[] }

let historyWork = Promise.resolve()
let onRewound: (() => void) | undefined

function inHistory(work: () => void | Promise<void>) {
  historyWork = historyWork.then(work)
}

function writeHistory(how: 'pushState' | 'replaceState') {
  const state: HistoryState = { pages: stack.value.map(({ id, url }) => ({ id, url })) }
  const url = stack.value.at(-1)!.url
  inHistory(() => history[how](state, '', url))
}

function rewindHistory(steps: number) {
  const depth = stack.value.length
  if (steps > 0) {
    inHistory(async () => {
      await stepBack(steps)
      // a web page shown within a page adds entries of its own
      for (let left = history.length; left > 0 && ((history.state as HistoryState | null)?.pages.length ?? 0) > depth; left--)
        await stepBack(1)
    })
  }
}

function stepBack(steps: number) {
  return new Promise<void>((resolve) => {
    // an entry that is gone fires nothing, nor does one of a web page within
    const timer = setTimeout(() => onRewound?.(), 500)
    onRewound = () => {
      clearTimeout(timer)
      onRewound = undefined
      resolve()
    }
    history.go(-steps)
  })
}

function onPopState(event: PopStateEvent) {
  if (onRewound)
    return onRewound()
  const wanted = (event.state as HistoryState | null)?.pages
  if (!wanted?.length)
    return openAddress()
  if (wanted.length < stack.value.length && handlesBackPress()) {
    inHistory(() => history.go(stack.value.length - wanted.length))
    onRewound = () => (onRewound = undefined)
    return
  }
  // the browser may have shown its own swipe already
  restore(wanted, event.hasUAVisualTransition ? 'none' : 'slide')
}

function restore(wanted: HistoryState['pages'], motion: 'slide' | 'none') {
  const known = new Map([...tabs.values(), ...stack.value].map(page => [page.id, page]))
  const next = wanted.flatMap(({ id, url }) => {
    const target = findPage(url)
    if (!target)
      return []
    return known.get(id) ?? (target.record.isTabBar ? openTab(target.record, id) : createPage(target.record, target.query, 'none', id))
  })
  if (next.length)
    setStack(next, motion)
  else
    openAddress()
}

// ---- navigation ----

function findPage(url: string, query?: Record<string, QueryValue>) {
  const link = parseLink(url)
  const record = table.get(link.path)
  return record && { record, query: { ...link.query, ...toTexts(query) } }
}

function notFound(url: string) {
  console.warn('no such page:', url.split('?')[0])
  return false
}

let lastOpened = -1000

/** Opens a page on top of the current one. Values of `query` arrive exactly as they are given here. */
export function navigateTo(url: string, query?: Record<string, QueryValue>): boolean {
  const target = findPage(url, query)
  if (!target)
    return notFound(url)
  if (target.record.isTabBar)
    return switchTab(url)
  const page = createPage(target.record, target.query, 'enter')
  // the second half of a double tap
  if (topPage.value?.url === page.url && performance.now() - lastOpened < 350)
    return false
  lastOpened = performance.now()
  setStack([...stack.value, page], 'none')
  writeHistory('pushState')
  return true
}

/** Opens a page in place of the current one, or of the top `count`; a tab stays where it is, below. */
export function redirectTo(url: string, query?: Record<string, QueryValue>, count = 1): boolean {
  const target = findPage(url, query)
  if (!target)
    return notFound(url)
  if (target.record.isTabBar)
    return switchTab(url)
  if (topPage.value?.record.isTabBar)
    return navigateTo(url, query)
  const page = createPage(target.record, target.query, 'enter')
  // several calls may be answered with the same page at once
  if (topPage.value?.url === page.url)
    return false
  setStack([...stack.value.slice(0, -count), page], 'none')
  rewindHistory(count - 1)
  writeHistory('replaceState')
  return true
}

/** Closes the top page or several; a page that was opened straight from a link gives way to the home tab. */
export function navigateBack(delta = 1) {
  const steps = Math.min(delta, stack.value.length - 1)
  if (steps > 0) {
    setStack(stack.value.slice(0, -steps), 'slide')
    rewindHistory(steps)
  }
  else if (!topPage.value?.record.isTabBar) {
    switchTab(homePath)
  }
}

export function switchTab(url: string): boolean {
  const target = findPage(url)
  if (!target?.record.isTabBar)
    return notFound(url)
  const steps = stack.value.length - 1
  setStack([openTab(target.record)], steps > 0 ? 'slide' : 'none')
  rewindHistory(steps)
  writeHistory('replaceState')
  return true
}

/** The learner taps an item of the tab bar, which may be the open one. */
export function tapTab(url: string) {
  if (switchTab(url))
    topPage.value!.tabTaps++
}

/** Closes everything, tabs included, and opens one page. */
export function reLaunch(url: string, query?: Record<string, QueryValue>): boolean {
  const target = findPage(url, query)
  if (!target)
    return notFound(url)
  const steps = stack.value.length - 1
  for (const page of tabs.values()) {
    if (!stack.value.includes(page))
      page.hooks.unload.forEach(run => run())
  }
  tabs.clear()
  setStack([target.record.isTabBar ? openTab(target.record) : createPage(target.record, target.query, 'none')], 'none')
  rewindHistory(steps)
  writeHistory('replaceState')
  return true
}

function handlesBackPress() {
  // a question lies on top of every page
  return dismissQuestion() || (topPage.value?.hooks.backPress.some(run => run() === true) ?? false)
}

/** The system's back key. False when nothing is left to close, so the app may be left. */
export function pressBack(): boolean {
  if (handlesBackPress())
    return true
  if (topPage.value?.record.isQuit)
    return false
  navigateBack()
  return true
}

export const hideTabBar = () => (isTabBarShown.value = false)
export const showTabBar = () => (isTabBarShown.value = true)

/** The address the browser was opened with, as a link into the page table. */
export function addressedPage(): PageRecord | undefined {
  return findPage(currentAddress())?.record
}

export function currentAddress() {
  return location.pathname + location.search + location.hash
}

function openAddress() {
  const target = findPage(currentAddress())
  reLaunch(target ? currentAddress() : [...table.keys()][0]!)
}

const components = new Map<PageRecord, Component>()

/** A page's code, if it is here already. */
export function loadedPage(record: PageRecord): Component | undefined {
  return components.get(record)
}

export async function loadPage(record: PageRecord): Promise<Component> {
  const { default: component } = await record.load()
  components.set(record, component)
  return component
}

/** Fetches a page's code before it is needed. */
export function preloadPage(url: string) {
  const target = findPage(url)
  return target && loadPage(target.record).catch(() => {})
}

export function registerPages(records: readonly PageRecord[], home: string) {
  table = new Map(records.map(record => [record.path, record]))
  homePath = home
}

/** Opens `first`, else the pages that were open before a reload, else the page that the address names. */
export function startPages(first?: string) {
  addEventListener('popstate', onPopState)
  const open = (history.state as HistoryState | null)?.pages
  if (first)
    reLaunch(first)
  else if (open?.length)
    restore(open, 'none')
  else
    openAddress()
}

// ---- what a page says about itself ----

export const openPageKey: InjectionKey<OpenPage> = Symbol('page')

function currentPage() {
  const page = inject(openPageKey)
  if (!page)
    throw new Error('only pages and the components on them can ask for their page')
  return page
}

/** Gives a page its query, and registers the data that other pages may read and write. */
export function usePage<Data extends object = Record<string, never>>(data?: Data) {
  const page = currentPage()
  const live = reactive(data ?? {}) as Reactive<Data>
  // what lies on the page may have data of its own, beside the page's
  Object.assign(page.data, toRefs(live))
  return { page, query: page.query, data: live }
}

/** Runs when the page comes to the top: after it was opened, and when it shows again. */
export function onShow(run: () => void) {
  const page = currentPage()
  onMounted(() => page.isVisible && run())
  watch(() => page.isVisible, isVisible => isVisible && run())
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

/** `run` returns true when it has dealt with the back key itself. Who came last lies on top, and is asked first. */
export function onBackPress(run: () => boolean | void) {
  const { backPress } = currentPage().hooks
  backPress.unshift(run)
  onScopeDispose(() => backPress.splice(backPress.indexOf(run), 1))
}

/**
 * Leaves the page after a moment in which the learner reads what was said. The page that then shows finds `news` in
 * its data: it is to refresh itself. Nothing happens when the learner has left by then.
 */
export function useReturn(news: Record<string, unknown> = { isRefresh: true }) {
  const page = currentPage()
  let timer: ReturnType<typeof setTimeout>
  page.hooks.unload.push(() => clearTimeout(timer))
  return (steps = 1, delay = 500) => {
    // whichever way the learner gets there
    const below = stack.value[stack.value.indexOf(page) - steps]
    if (below)
      Object.assign(below.data, news)
    clearTimeout(timer)
    timer = setTimeout(() => topPage.value === page && navigateBack(steps), delay)
  }
}
