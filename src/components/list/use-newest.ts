import type { ShallowRef } from 'vue'
import { useEventListener, useResizeObserver } from '@vueuse/core'
import { ref } from 'vue'

/** Keeps the end of a growing list in view, unless the learner reads further up. */
export function useNewest(list: Readonly<ShallowRef<HTMLElement | null>>, content: Readonly<ShallowRef<HTMLElement | null>>) {
  const isFollowing = ref(true)
  let place = 0

  function follow() {
    isFollowing.value = true
    // always beyond the end
    list.value!.scrollTop = 1e8
  }

  useEventListener(list, 'scroll', () => {
    const { scrollTop, scrollHeight, clientHeight } = list.value!
    if (scrollHeight - clientHeight - scrollTop < 40)
      isFollowing.value = true
    else if (scrollTop < place)
      isFollowing.value = false
    place = scrollTop
  }, { passive: true })
  useResizeObserver([list, content], () => isFollowing.value && list.value && follow())

  return { isFollowing, follow }
}
