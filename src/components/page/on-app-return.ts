import { useDocumentVisibility } from '@vueuse/core'
import { watch } from 'vue'
import { usePage } from '@/platform/pages'

/** Runs when the learner comes back to this page from another app, be it after a test or the next morning. */
export function onAppReturn(run: () => void) {
  const { page } = usePage()
  const visibility = useDocumentVisibility()
  watch(visibility, () => visibility.value === 'visible' && page.isVisible && run())
}
