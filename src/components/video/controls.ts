import { useEventListener, useTimeoutFn } from '@vueuse/core'
import { computed, ref } from 'vue'

/** The controls over a film stay for a moment after a touch, and as long as a finger holds them or a keyboard has its focus there. */
export function useControls() {
  const isHeld = ref(false)
  const hasFocus = ref(false)
  const { isPending, start: touch, stop: rest } = useTimeoutFn(() => {}, 5000, { immediate: false })

  useEventListener(['pointerup', 'pointercancel'], () => {
    if (isHeld.value)
      touch()
    isHeld.value = false
  })

  /** For what the controls stand in. */
  const followFocus = {
    focusin: ({ target, currentTarget }: FocusEvent) => void (hasFocus.value = target !== currentTarget && (target as Element).matches(':focus-visible')),
    focusout: () => void (hasFocus.value = false),
  }

  return { isTouched: computed(() => isHeld.value || hasFocus.value || isPending.value), touch, hold: () => void (isHeld.value = true), rest, followFocus }
}
