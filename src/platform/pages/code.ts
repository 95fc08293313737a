import type { Component } from 'vue'
import type { PageAddress, PageRecord } from './types'
import { check } from '@/platform/dialogs'
import { findPage } from './stack'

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

/**
 * The latest page is there, and so is what it begins with: a site that is being renewed may lack that for a while. Phones pass
 * whole addresses on to their own client, which knows nothing of the app's files, so these are short.
 */
async function isServed() {
  const reply = await fetch(location.pathname)
  const page = new DOMParser().parseFromString(await reply.text(), 'text/html')
  const files = await Promise.all(Array.from(page.querySelectorAll('script[src]'), script => fetch(script.getAttribute('src')!)))
  return [reply, ...files].every(({ ok }) => ok)
}

/**
 * Code that never comes belongs to an older build than the server has, and a reload fetches the latest. Without a server it
 * would lose the whole app: the learner hears why nothing happens.
 */
export async function canReload(): Promise<boolean> {
  return check(await isServed().catch(() => false), '网络异常请检查网络设置')
}

/** Fetches a page's code before it is needed. */
export function preloadPage(url: PageAddress) {
  const target = findPage(url)
  return target && loadPage(target.record).catch(() => {})
}
