import { useDocumentVisibility } from '@vueuse/core'
import { watch } from 'vue'
import { useLoad } from '@/components/page/use-load'
import { usePage } from '@/platform/pages'
import { sendTaskEnds } from '@/store/camp-task'

/** The tasks of a day or week, asked for on every show, and when the learner returns from another app: tests open there. */
export function useTasks<Data>(ask: () => Promise<Data>) {
  const { page } = usePage()
  const tasks = useLoad(() => {
    sendTaskEnds()
    return ask()
  }, { isRenewed: true })
  const visibility = useDocumentVisibility()
  watch(visibility, () => visibility.value === 'visible' && page.isVisible && tasks.load())
  return tasks
}
