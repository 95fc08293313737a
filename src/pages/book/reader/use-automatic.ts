import { useDocumentVisibility } from '@vueuse/core'
import { ref, watchEffect } from 'vue'
import { usePage } from '@/platform/pages'

const [shortest, longest] = [30, 300]

/** Turns a page every so many seconds, as long as somebody can see it. */
export function useAutomatic(goNextPage: () => void) {
  const { page } = usePage()
  const visibility = useDocumentVisibility()
  const isAutomatic = ref(false)
  const seconds = ref(shortest)

  watchEffect((onEnd) => {
    if (!isAutomatic.value || !page.isVisible || visibility.value !== 'visible')
      return
    const timer = setInterval(goNextPage, seconds.value * 1000)
    onEnd(() => clearInterval(timer))
  })

  return { isAutomatic, seconds, shortest, longest }
}
export type Automatic = ReturnType<typeof useAutomatic>
