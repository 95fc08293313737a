import type { OwnCoinTask } from './operations'
import { ref, watch } from 'vue'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { useLoad } from '@/components/page/use-load'
import { store } from '@/store'
import { claimCounted, countedToday, isDayTask, onCoins } from '@/store/account/coins'

/** The tasks of the day. Coins that this phone has counted and the server does not know of are asked for at once. */
export function useDayTasks() {
  /** Whether the server knew of anything left to do. */
  const isDayShow = ref(true)

  const dayTasks = useLoad(async () => {
    const tasks = listOf(await server.getDayTaskList({ token: store.token }))
    isDayShow.value = tasks.some(({ isFinish }) => isFinish === 0)
    return tasks
  }, { isRenewed: true })

  async function catchUp(task: OwnCoinTask) {
    const { getType, isFinish, taskFinishCount } = task
    if (isFinish !== 0 || !isDayTask(getType) || !countedToday(getType).isDue)
      return
    Object.assign(task, { isFinish: 1, taskFinishCount: task.num })
    if (!await claimCounted(getType))
      Object.assign(task, { isFinish, taskFinishCount })
  }
  // those that are counted here say so already
  onCoins(taskType => taskType && !isDayTask(taskType) && dayTasks.load())
  watch(() => dayTasks.data, tasks => tasks?.forEach(catchUp))

  return { dayTasks, isDayShow }
}
