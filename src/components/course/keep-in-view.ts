import type { Ref } from 'vue'
import { useElementVisibility, watchDebounced } from '@vueuse/core'

/** Brings the row of what plays into view, a moment after it has begun, or after the list's tab has been chosen. */
export function keepInView(list: Readonly<Ref<HTMLElement | null>>, playing: () => unknown) {
  // a list on the tab beside this one touches the window's edge
  const isShown = useElementVisibility(list, { rootMargin: '0px -1px' })
  let followed: unknown

  watchDebounced([playing, isShown], () => {
    const row = list.value?.querySelector('[aria-current]')
    // the learner may have scrolled on since it began
    if (!row || !isShown.value || followed === playing())
      return
    followed = playing()
    const { top } = row.getBoundingClientRect()
    row.scrollIntoView({ block: 'nearest', behavior: Math.abs(top) > 2 * innerHeight ? 'instant' : 'smooth' })
  }, { debounce: 300, immediate: true })
}
