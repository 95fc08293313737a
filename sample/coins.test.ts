/*
 * Follows one account through spending and expiry.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import { addCoins, coinHistories, coinsOf, expiringCoinsOf } from './coins.ts'

it('coins are good for a year, and the oldest are spent first', () => {
  const entry = (daysAgo: number, num: number) => ({ title: `${daysAgo}`, num, time: dayjs().subtract(daysAgo, 'day').format('YYYY-MM-DD HH:mm:ss') })
  const learner = { token: 'a', coins: [entry(500, 100), entry(400, -40), entry(350, 200), entry(100, -50), entry(10, 30)] }
  // The 60 left of the first 100 expire before the 50 are spent, so these come off the 200: 150 +
  // 30 = 180.
  expect(coinsOf(learner)).toBe(180)
  expect(expiringCoinsOf(learner)).toBe(150)
  addCoins(learner, -160, '书签')
  // The 160 use up the 150, then 10 of the 30.
  expect([coinsOf(learner), expiringCoinsOf(learner)]).toEqual([20, 0])
  expect(coinHistories[2]!(learner)).toMatchObject([{ title: '500', leftNum: 60 }])
})
