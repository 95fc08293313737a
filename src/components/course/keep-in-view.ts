import type { Ref } from 'vue'
import { useElementVisibility, watchDebounced } from '@vueuse/core'

/** Scrolls to the row that plays, shortly after playback has started or the list's tab has been opened. */
export function keepInView(list: Readonly<Ref<HTMLElement | null>>, playing: () => unknown) {
  // the list of a neighbouring tab touches the window's edge and does not count as visible
  const isShown = useElementVisibility(list, { rootMargin: '0px -1px' })
  let followed: unknown

  watchDebounced([playing, isShown], () => {
    const row = list.value?.querySelector('[aria-current]')
    // scroll only once for each item, so that the learner can scroll away
    if (!row || !isShown.value || followed === playing())
      return
    followed = playing()
    const { top } = row.getBoundingClientRect()
    row.scrollIntoView({ block: 'nearest', behavior: Math.abs(top) > 2 * innerHeight ? 'instant' : 'smooth' })
  }, { debounce: 300, immediate: true })
}
