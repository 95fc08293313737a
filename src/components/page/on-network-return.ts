import { useTimeoutFn } from '@vueuse/core'
import { watch } from 'vue'
import { store } from '@/store'

/** Runs when the network is back. Servers may not be reachable that very moment, so it waits for another. */
export function onNetworkReturn(run: () => void) {
  const { start } = useTimeoutFn(run, 500, { immediate: false })
  watch(() => store.isNetwork, isBack => isBack && start())
}
