import type { Ref } from 'vue'
import { watchDebounced } from '@vueuse/core'

/** Brings the row of what plays into view, a moment after it has begun. */
export function keepInView(list: Readonly<Ref<HTMLElement | null>>, playing: () => unknown) {
  watchDebounced(playing, () => {
    const row = list.value?.querySelector('[aria-current]')
    // a list on a tab beside this one would pull its tab into the window
    const { left = -1, top = 0 } = row?.getBoundingClientRect() ?? {}
    if (left >= 0 && left < innerWidth)
      row!.scrollIntoView({ block: 'nearest', behavior: Math.abs(top) > 2 * innerHeight ? 'instant' : 'smooth' })
  }, { debounce: 300, immediate: true })
}
