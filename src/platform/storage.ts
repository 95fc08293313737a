import { Capacitor } from '@capacitor/core'

// what could not be written stays readable until the app is closed
const unwritten = new Map<string, unknown>()

/** The stored value, or undefined when there is none or it cannot be read. */
export function getStorage<T = any>(key: string): T | undefined {
  if (unwritten.has(key))
    return unwritten.get(key) as T
  try {
    const text = localStorage.getItem(key)
    return text === null ? undefined : JSON.parse(text)
  }
  catch {
    return undefined
  }
}

/** Keeps a structured value across launches. False when it is kept for this run only. */
export function setStorage(key: string, value: unknown): boolean {
  const text = JSON.stringify(value ?? null)
  backUp(key, text)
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

export function removeStorage(key: string) {
  unwritten.delete(key)
  backUp(key)
  try {
    localStorage.removeItem(key)
  }
  catch {}
}

// Phones may clear a web view's storage when space runs low, so a copy stands in the app's own preferences.

function backUp(key: string, value?: string) {
  if (Capacitor.isNativePlatform()) {
    import('@capacitor/preferences').then(({ Preferences }) =>
      value === undefined ? Preferences.remove({ key }) : Preferences.set({ key, value }),
    ).catch(error => console.error('no copy of', key, error))
  }
}

/** Runs before anything is read. */
export async function recoverStorage() {
  if (!Capacitor.isNativePlatform() || localStorage.length)
    return
  const { Preferences } = await import('@capacitor/preferences')
  const { keys } = await Preferences.keys()
  for (const key of keys) {
    const { value } = await Preferences.get({ key })
    if (value !== null)
      localStorage.setItem(key, value)
  }
}
