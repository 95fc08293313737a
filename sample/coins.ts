import type { Learner } from './server.ts'
import dayjs from 'dayjs'
import { isRegular } from './profile.ts'

/** What the learner was given or has spent. */
interface CoinEntry { title: string, num: number, time: string }

const timeOf = (time = dayjs()) => time.format('YYYY-MM-DD HH:mm:ss')

/** Of a learner who has been here for long. What they have spent are their orders at the mall. */
function pastEntries(): CoinEntry[] {
  const entry = (daysAgo: number, num: number, title: string) => ({ title, num, time: timeOf(dayjs().subtract(daysAgo, 'day')) })
  return [
    entry(720, 3000, '新同学见面礼'),
    entry(352, 6280, '百日诵读活动'),
    entry(270, 199, '购买课程'),
    entry(60, -1800, '用通宝换课：冰箱里的本草课'),
    entry(30, 239, '购买课程'),
    entry(20, -500, '《素问》抄写本'),
    entry(19, 500, '退回：《素问》抄写本'),
    entry(6, -3000, '十四经循行挂图'),
    entry(0, -600, '《伤寒论》六经提纲书签'),
  ]
}

/** The learner's one account of coins, the latest entry last: whatever gives or takes coins writes here. Guests have none. */
function coinEntriesOf(learner: Learner): CoinEntry[] {
  if (!learner.token)
    return []
  return learner.coins ??= isRegular(learner) ? pastEntries() : [{ title: '新同学见面礼', num: 3000, time: timeOf() }]
}

/** What was earned, with what is left of it: coins are good for a year, and the oldest are spent first. */
function earnedBy(learner: Learner) {
  const earned: (CoinEntry & { left: number, end: string })[] = []
  for (const entry of coinEntriesOf(learner)) {
    if (entry.num > 0)
      earned.push({ ...entry, left: entry.num, end: timeOf(dayjs(entry.time).add(1, 'year')) })
    let due = Math.max(0, -entry.num)
    for (const coins of earned.filter(({ end }) => end > entry.time)) {
      const spent = Math.min(due, coins.left)
      coins.left -= spent
      due -= spent
    }
  }
  return earned
}

const isOver = ({ end }: { end: string }) => end <= timeOf()
const sumOf = (coins: { left: number }[]) => coins.reduce((sum, { left }) => sum + left, 0)

export const coinsOf = (learner: Learner) => sumOf(earnedBy(learner).filter(coins => !isOver(coins)))

/** Those that are good for less than a month. */
export function expiringCoinsOf(learner: Learner) {
  return sumOf(earnedBy(learner).filter(coins => !isOver(coins) && dayjs().add(1, 'month').isAfter(coins.end)))
}

export function addCoins(learner: Learner, num: number, title: string) {
  if (num)
    coinEntriesOf(learner).push({ title, num, time: timeOf() })
}

const dayOf = (time: string) => time.slice(0, 10).replaceAll('-', '.')

/** Earned, spent and expired coins, the latest first. */
export const coinHistories = [
  (learner: Learner) => earnedBy(learner).reverse().map(toRecord),
  (learner: Learner) => coinEntriesOf(learner).filter(({ num }) => num < 0).reverse().map(({ title, num }) => ({ title, num: -num, coinType: 1 })),
  (learner: Learner) => earnedBy(learner).filter(coins => isOver(coins) && coins.left).reverse().map(toRecord),
]

function toRecord({ title, num, left, time, end }: ReturnType<typeof earnedBy>[number]) {
  return { title, num, leftNum: left, beginTime: dayOf(time), endTime: dayOf(end), coinType: 1 }
}
