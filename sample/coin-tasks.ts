import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { addCoins, coinHistories, coinsOf, expiringCoinsOf } from './coins.ts'
import { tell } from './messages.ts'
import { paged, Refusal } from './server.ts'

interface Task {
  getType: string
  taskName: string
  /** One of the app's own pictures. */
  icon: string
  explain: string
  /** What it gives each time; -1 is the amount that was paid. */
  coinNum: number
  /** How often it can be done, on each day where it is a task of the day; -1 is without end. */
  num: number
}

const tasks = {
  one: [
    { getType: 'welcome', taskName: '新同学见面礼', icon: 'news/redadedou', explain: '第一次登录就有', coinNum: 3000, num: 1 },
    { getType: 'certification', taskName: '完成医师认证', icon: 'news/huiyuan', explain: '执业医师上传证书，审核通过后到账', coinNum: 200, num: 1 },
  ],
  day: [
    { getType: 'first_login', taskName: '打开青穹', icon: 'medical-code/herbs', explain: '每天来看一眼', coinNum: 5, num: 1 },
    { getType: 'read_article', taskName: '读文章', icon: 'my/sc', explain: '一天读满五分钟', coinNum: 5, num: 1 },
    { getType: 'watch_video', taskName: '听课', icon: 'news/kecheng', explain: '一天听满半小时', coinNum: 10, num: 1 },
    { getType: 'share_article', taskName: '分享文章', icon: 'news/xiaoxi', explain: '把读到的好文章发给朋友', coinNum: 5, num: 1 },
    { getType: 'like_comment', taskName: '给留言点赞', icon: 'news/liuyan', explain: '看到写得好的，点个赞', coinNum: 5, num: 1 },
  ],
  special: [
    // the sample courses have so many
    { getType: 'write_homework', taskName: '写作业', icon: 'my/ly', explain: '每交一份课程作业', coinNum: 20, num: 5 },
    { getType: 'buy_course', taskName: '购买课程', icon: 'news/youhuijuan', explain: '付多少元，得多少枚', coinNum: -1, num: -1 },
    { getType: 'comment_like_gt_10', taskName: '留言获赞', icon: 'news/liuyan', explain: '一条留言得到十个以上的赞', coinNum: 10, num: -1 },
    { getType: 'comment_top', taskName: '留言置顶', icon: 'news/huiyuan', explain: '留言被编辑放到最前面', coinNum: 50, num: -1 },
    { getType: 'share_article_click', taskName: '分享有人读', icon: 'news/xiaoxi', explain: '朋友点开了您分享的文章', coinNum: 2, num: 50 },
  ],
} satisfies Record<string, Task[]>

const allTasks: Task[] = Object.values(tasks).flat()
const today = () => dayjs().format('YYYY-MM-DD')

/** What a learner has finished, and on which day. */
const finishedBy = (learner: Learner): { getType: string, day: string }[] => learner.coinTasks ??= []

function countFinished({ getType }: Task, learner: Learner) {
  const isOfDay = tasks.day.some(task => task.getType === getType)
  return finishedBy(learner).filter(finished => finished.getType === getType && (!isOfDay || finished.day === today())).length
}

const hasEnded = (task: Task, learner: Learner) => task.num !== -1 && countFinished(task, learner) >= task.num

/** Gives the coins of a task, unless it was done as often as it can be, and tells how many they are. */
export function finishTask(learner: Learner, getType: string, paid = 0): number {
  const task = allTasks.find(task => task.getType === getType)
  if (!task || hasEnded(task, learner))
    return 0
  const num = task.coinNum === -1 ? paid : task.coinNum
  finishedBy(learner).push({ getType, day: today() })
  addCoins(learner, num, task.taskName)
  return num
}

function listFor(learner: Learner, tasks: Task[]) {
  if (!learner.token)
    throw new Refusal(100, '请先登录')
  return tasks.map(task => ({ ...task, icon: `/static/${task.icon}.png`, taskFinishCount: countFinished(task, learner), isFinish: hasEnded(task, learner) ? 1 : 0 }))
}

export default {
  '/api/coinTaskNew/actionRewardCoin': ({ taskType }, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    // these coins are for whoever wrote the comment
    const num = taskType === 'comment_like_gt_10' ? 0 : finishTask(learner, taskType)
    // everybody gets those for opening the app, and is told at once
    if (num && taskType !== 'first_login')
      tell(learner, { msgCategory: 1, msgTitle: `收到${num}枚青穹通宝`, msgContent: '今天的任务完成了一项。' })
    return num ? `青穹通宝 +${num}` : ''
  },
  '/api/coinTaskNew/getAllTask': () => tasks,
  '/api/coinTaskNew/getDayTaskList': (_, learner) => listFor(learner, tasks.day),
  '/api/coinTaskNew/getSpecialTask': (_, learner) => listFor(learner, tasks.special),
  '/api/userCoin/getUserCoinNew': (_, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    return { coinNum: coinsOf(learner), aboutExpireNum: expiringCoinsOf(learner) }
  },
  '/api/personCenter/getUserCoinDetailPage': ({ flag, ...page }, learner) => paged(coinHistories[Number(flag)]?.(learner) ?? [], page),
} satisfies Endpoints
