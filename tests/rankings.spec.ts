import type { Page } from '@playwright/test'
import { writeIdentifier } from '../src/common/cipher'
import { answer, expect, leaveApp, returnToApp, signedIn, spoil, test, watchCalls } from './app'

test.use({ storage: signedIn() })

const ranking = (more: string) => `/pages/training-camp/rank?trainingCampId=12&trainingCampContentId=1202&${more}`
const rows = (page: Page) => page.locator('.ranking-table li')
const mates = (count: number) => Array.from({ length: count }, (_, index) => ({ rank: index + 1, alias: `同学${index + 1}`, completeTime: '07:20', totalIntegral: 100 - index }))

test('learners stand in order, with the own place and the way to what is left to do', async ({ page }) => {
  const asked = watchCalls(page, 'getTCWeekRankList')
  await answer(page, 'getTCWeekRankList', { rankList: mates(10), myRank: '无', myRankDesc: '去做任务' })
  await page.goto(ranking('type=1&isPreWeek=0&enrollStatus=1&rankStatus=8'))
  await expect(page.getByRole('heading', { name: '本周排名' })).toBeVisible()
  await expect(rows(page).nth(8)).toContainText('09')
  await expect(rows(page).nth(9)).toContainText(/^10同学10/)
  expect(asked).toMatchObject([{ trainingCampId: '12', trainingCampContentId: '1202', isPreWeek: '0' }])
  await page.getByRole('link', { name: '去做任务>>' }).click()
  await expect(page).toHaveURL(/training-camp\/week-task\?/)
  expect(Object.fromEntries(new URL(page.url()).searchParams)).toEqual({ trainingCampId: writeIdentifier(12), trainingCampContentId: writeIdentifier(1202), isArrive: '2' })
})

test('a ranking that was left open overnight goes on with the day that is on, and knows when its tasks are done', async ({ page }) => {
  await page.clock.install()
  await answer(page, 'getTCDayRankList', { myRank: '无', myRankDesc: '去做任务' })
  await page.goto('/pages/training-camp/rank?trainingCampId=2&trainingCampContentId=203&type=0&enrollStatus=1&rankStatus=1')
  await expect(page.getByRole('link', { name: '去做任务>>' })).toBeVisible()
  await leaveApp(page)
  await page.clock.setSystemTime(Date.now() + 24 * 3_600_000)
  const asked = watchCalls(page, 'getTCDayRankList')
  await returnToApp(page)
  await expect.poll(() => asked).toMatchObject([{ trainingCampId: '2', trainingCampContentId: '204' }])
  await page.getByRole('link', { name: '去做任务>>' }).click()
  await expect(page).toHaveURL(url => url.searchParams.get('trainingCampContentId') === writeIdentifier(204))
  await answer(page, 'getTCDayRankList', { myRank: 7, myRankDesc: '08:00' })
  await page.goBack()
  await expect(page.getByText('第7名')).toBeVisible()
})

for (const [who, more, myRank, isShown] of [
  ['somebody who takes part', 'enrollStatus=1&rankStatus=2', 3, true],
  ['somebody who had to leave', 'enrollStatus=1&rankStatus=3', 3, false],
  ['a visitor', 'enrollStatus=0&rankStatus=4', 3, false],
  ['somebody without a place', 'enrollStatus=1&rankStatus=1', '', false],
] as const) {
  test(`${who} ${isShown ? 'sees' : 'does not see'} a place of their own`, async ({ page }) => {
    await answer(page, 'getTCDayRankList', { myRank, myRankDesc: '08:00' })
    await page.goto(ranking(`type=0&${more}`))
    await expect(page.getByText('当前还没有学员完成今日任务')).toBeVisible()
    await expect(page.getByText('第3名')).toBeVisible({ visible: isShown })
  })
}

test('a week without anybody says so in its own words', async ({ page }) => {
  await answer(page, 'getTCWeekRankList', { myRank: '无' }, 1)
  await page.goto(ranking('type=1&isPreWeek=1&enrollStatus=1&rankStatus=8'))
  await expect(page.getByRole('heading', { name: '上周排名' })).toBeVisible()
  await expect(page.getByText('当前还没有学员完成本周任务')).toBeVisible()
  await answer(page, 'getTCWeekRankList', { myRank: '无', taskStatusDesc: '上周放假' })
  await page.reload()
  await expect(page.getByText('上周放假')).toBeVisible()
})

test('the school ranks by points and explains them', async ({ page }) => {
  await spoil(page, { getPSDayRankList: 'fail' })
  await page.goto('/pages/private-school/rank?trainingCampId=21')
  await expect(page.getByText('排行榜没有加载出来')).toBeVisible()
  await spoil(page, {})
  await page.getByRole('button', { name: '再试一次' }).click()
  await expect(page.getByText('0分', { exact: true })).toBeVisible()
  await expect(page.getByText('第13名')).toBeVisible()
  await expect(rows(page).first().getByRole('img', { name: '01' })).toBeVisible()
  await expect(rows(page).first()).toContainText('125')
  await page.getByRole('link', { name: '积分规则' }).click()
  await expect(page.getByRole('heading', { name: '怎样得到积分' })).toBeVisible()
})
