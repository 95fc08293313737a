import { sendTaskEnds } from '@/store/learning/camp-task'
import { useCampLoad } from './use-camp-load'

/** The tasks of a day or week. */
export function useTasks<Data>(ask: () => Promise<Data>) {
  return useCampLoad(() => {
    sendTaskEnds()
    return ask()
  })
}
