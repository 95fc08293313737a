import { onAppReturn } from '@/components/page/on-app-return'
import { useLoad } from '@/components/page/use-load'
import { sendTaskEnds } from '@/store/learning/camp-task'

/** The tasks of a day or week, asked for on every show, and when the learner returns from another app: tests open there. */
export function useTasks<Data>(ask: () => Promise<Data>) {
  const tasks = useLoad(() => {
    sendTaskEnds()
    return ask()
  }, { isRenewed: true })
  onAppReturn(tasks.load)
  return tasks
}
