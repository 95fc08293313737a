import type { Component } from 'vue'
import type { PageAddress, PageRecord } from './types'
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

/** Fetches a page's code before it is needed. */
export function preloadPage(url: PageAddress) {
  const target = findPage(url)
  return target && loadPage(target.record).catch(() => {})
}
