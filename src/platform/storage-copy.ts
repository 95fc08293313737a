import { Preferences } from '@capacitor/preferences'

// Phones may clear a web view's storage when space runs low, so a copy is kept in the app's native preferences. Android writes
// the whole copy anew with each change, so what changes each second gets there twice a minute, and when the app is left.

/** What changes each second, and the copy lacks. */
const changes = new Map<string, string>()
let timer: ReturnType<typeof setTimeout> | undefined

/** `text` is undefined when the value was removed. One that `isBrief` changes again within seconds. */
export function copyChange(key: string, text?: string, isBrief = false) {
  if (text !== undefined && isBrief) {
    changes.set(key, text)
    timer ??= setTimeout(copyChanges, 30_000)
    return
  }
  changes.delete(key)
  const copied = text === undefined ? Preferences.remove({ key }) : Preferences.set({ key, value: text })
  copied.catch(error => console.error('no copy of', key, error))
}

function copyChanges() {
  clearTimeout(timer)
  timer = undefined
  changes.forEach((text, key) => copyChange(key, text))
}

document.addEventListener('visibilitychange', () => document.hidden && copyChanges())

/** Brings back what the phone has cleared, and tells whether there was something. Must run before anything is read. */
export async function recoverStorage(): Promise<boolean> {
  const { keys } = await Preferences.keys()
  for (const key of keys) {
    const { value } = await Preferences.get({ key })
    if (value !== null)
      localStorage.setItem(key, value)
  }
  return localStorage.length > 0
}
