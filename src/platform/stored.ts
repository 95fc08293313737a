import type { ShallowRef } from 'vue'
import { computed, shallowRef } from 'vue'
import { getStorage, setStorage } from './storage'

const held = new Map<string, ShallowRef<unknown>>()

/** For whoever has written a key by other means. Nothing happens when nobody uses it. */
export function reread(key: string) {
  const stored = held.get(key)
  if (stored)
    stored.value = getStorage(key)
}

/**
 * What stands under a storage key, as it changes; `read` makes sense of whatever that is. Other tabs write there, too, so
 * `change` is given what stands there by now.
 */
export function useStored<Value>(key: string, read: (stored: unknown) => Value) {
  const stored = held.get(key) ?? shallowRef()
  held.set(key, stored)
  reread(key)
  return {
    value: computed(() => read(stored.value)),
    change(update: (value: Value) => Value) {
      setStorage(key, update(read(getStorage(key))))
      reread(key)
    },
  }
}

globalThis.window?.addEventListener('storage', ({ key }) => key && reread(key))
