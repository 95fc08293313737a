import { useTimeoutFn } from '@vueuse/core'
import { shallowRef } from 'vue'

/** A place anywhere in the picture that leaves no part of the text outside; both numbers lie between 0 and 1. */
export function placeAt(x: number, y: number) {
  const [left, top] = [x, y].map(part => `${Math.round(part * 100)}%`) as [string, string]
  return { left, top, transform: `translate(-${left}, -${top})` }
}

/** While a film plays on, its watermark shows for four seconds, each time somewhere else, with ten seconds' rest before. */
export function useWatermark() {
  const place = shallowRef<ReturnType<typeof placeAt>>()
  const { start: hideLater } = useTimeoutFn(() => (place.value = undefined), 4000, { immediate: false })
  const { isPending, start: showLater } = useTimeoutFn(() => {
    place.value = placeAt(Math.random(), Math.random())
    hideLater()
  }, 10_000, { immediate: false })

  /** The film has moved on. */
  function advance() {
    if (!isPending.value && !place.value)
      showLater()
  }
  return { place, advance }
}
