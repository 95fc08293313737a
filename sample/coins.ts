import type { Learner } from './server.ts'
import dayjs from 'dayjs'

/** What the learner was given or has spent. */
interface CoinEntry { title: string, num: number, time: string }

const timeOf = () => dayjs().format('YYYY-MM-DD HH:mm:ss')

/** The learner's one account of coins, the latest entry last: whatever gives or takes coins writes here. Guests have none. */
export function coinEntriesOf(learner: Learner): CoinEntry[] {
  return learner.token ? learner.coins ??= [{ title: '新同学见面礼', num: 3000, time: timeOf() }] : []
}

export const coinsOf = (learner: Learner) => coinEntriesOf(learner).reduce((sum, { num }) => sum + num, 0)

export function addCoins(learner: Learner, num: number, title: string) {
  if (num)
    coinEntriesOf(learner).push({ title, num, time: timeOf() })
}
