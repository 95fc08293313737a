import { Capacitor } from '@capacitor/core'

// values that localStorage has refused, because it is full
const unwritten = new Map<string, unknown>()
// what is to be written soon, as a change: other tabs may write the same keys meanwhile
const waiting = new Map<string, (value: any) => unknown>()
// what concerns this run of the app alone; other tabs write the same keys
const own = new Map<string, unknown>()
let writeTimer: ReturnType<typeof setTimeout> | undefined

/** The stored value, or undefined when there is none or it cannot be read. */
export function getStorage<T = any>(key: string): T | undefined {
  const value = readStorage(key)
  return (waiting.has(key) ? waiting.get(key)!(value) : value) as T | undefined
}

function readStorage(key: string): unknown {
  if (own.has(key))
    return own.get(key)
  if (unwritten.has(key))
    return unwritten.get(key)
  try {
    const text = localStorage.getItem(key)
    return text === null ? undefined : JSON.parse(text)
  }
  catch {
    return undefined
  }
}

/** What was stored as a list, without its holes. Anything else counts as an empty one. */
export function toList<Item = any>(stored: unknown): Item[] {
  return Array.isArray(stored) ? stored.filter(item => item !== null) : []
}

export const getStoredList = <Item = any>(key: string) => toList<Item>(getStorage(key))

/**
 * Keeps a value across launches. False when it could not be written and is kept only until the app closes. One that `isBrief`
 * changes again within seconds.
 */
export function setStorage(key: string, value: unknown, isBrief = false): boolean {
  const text = JSON.stringify(value ?? null)
  if (own.has(key))
    own.set(key, value ?? null)
  else
    backUp(key, text, isBrief)
  waiting.delete(key)
  try {
    localStorage.setItem(key, text)
    unwritten.delete(key)
    return true
  }
  catch {
    console.error('storage is full or closed, not written:', key)
    unwritten.set(key, value)
    return false
  }
}

/** From now on these keys hold what this run has set: nothing of an earlier one, nor of another tab. */
export function keepApart(keys: readonly string[]) {
  keys.forEach(key => own.set(key, null))
}

/**
 * For values that change many times a second: writes at most once a second, and when the app goes to the background.
 * The other parts of the value may change in other tabs meanwhile.
 */
export function changeStorageSoon<T>(key: string, change: (value: T | undefined) => T) {
  const before = waiting.get(key)
  waiting.set(key, before ? value => change(before(value) as T) : change)
  writeTimer ??= setTimeout(flushStorage, 1000, true)
}

export function flushStorage(isBrief = false) {
  clearTimeout(writeTimer)
  writeTimer = undefined
  for (const key of waiting.keys())
    setStorage(key, getStorage(key), isBrief)
}

globalThis.document?.addEventListener('visibilitychange', () => document.hidden && flushStorage())
globalThis.window?.addEventListener('pagehide', () => flushStorage())

/** Removes everything whose key begins so. */
export function removeStorageOf(start: string) {
  let keys: string[] = []
  try {
    keys = Array.from({ length: localStorage.length }, (_, index) => localStorage.key(index)!)
  }
  catch {}
  new Set([...keys, ...unwritten.keys(), ...waiting.keys()]).forEach(key => key.startsWith(start) && removeStorage(key))
}

export function removeStorage(key: string) {
  if (own.has(key))
    own.set(key, null)
  unwritten.delete(key)
  waiting.delete(key)
  backUp(key)
  try {
    localStorage.removeItem(key)
  }
  catch {}
}

function backUp(key: string, text?: string, isBrief = false) {
  if (Capacitor.isNativePlatform())
    import('./storage-copy').then(({ copyChange }) => copyChange(key, text, isBrief), error => console.error('no copy of', key, error))
}
