import { promiseTimeout, until } from '@vueuse/core'
import { store } from '@/store'

/** After a minute without a network, nobody expects that something begins by itself. */
export const patience = 60_000

/** Between two networks there is none for a moment: what was to play then waits for the next. False when that takes too long. */
export async function isNetworkBack(): Promise<boolean> {
  const end = Date.now() + patience
  do {
    await until(() => store.isNetwork).toBe(true, { timeout: end - Date.now() })
    // servers may not be reachable that very moment, and a weak network goes again
    await promiseTimeout(500)
  } while (!store.isNetwork && Date.now() < end)
  // a phone in silence may sleep for hours, in which no timer ends
  return store.isNetwork && Date.now() < end
}
