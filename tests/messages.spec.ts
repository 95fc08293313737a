import type { Page } from '@playwright/test'
import { answer, expect, followLink, hold, signedIn, spoil, tapBack, test, watchCalls } from './app'
import { followSound, isSilent, sounds } from './sound'

test.use({ storage: signedIn() })

const top = (page: Page) => page.locator('.layer:not(.covered, .leave)')
const row = (page: Page, text: string) => top(page).getByRole('link', { name: text })
const message = (page: Page, text: string) => top(page).getByRole('button', { name: text })
const tab = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
const messages = '/pages/my/news/details?msgCategory=4'

/** Has the category's list hold these. */
async function deliver(page: Page, ...records: object[]) {
  await answer(page, 'selectMsgInStationInfoList', { pages: 1, records: records.map((record, index) => ({ id: 100 + index, recordId: 500 + index, publishTimeS: '今天 10:00', msgContent: '', ...record })) })
}

test('every dot tells of the same unread messages, until they are read', async ({ page, learner }) => {
  // a course that costs nothing tells its new learner that it is open
  await page.request.post('/sample/course/api/course/pay/createOrderV2', { data: { token: learner.token, courseId: 13, productType: 1, payType: 4, amount: 0, couponId: 33 } })
  const read = watchCalls(page, 'updateMsgInStationReadStatus')
  await page.goto('/pages/my/my')
  const bell = page.locator('.bell:visible')
  await expect(bell).toHaveClass(/unread/)
  await tab(page, '首页').click()
  await expect(bell).toHaveClass(/unread/)
  await tab(page, '我的').click()

  await bell.click()
  const dot = page.getByRole('img', { name: '有未读消息' })
  await expect(dot).toHaveCount(1)
  await spoil(page, { updateMsgInStationReadStatus: 'fail' })
  await row(page, '可以学了').click()
  await expect(message(page, '可以学了')).toBeVisible()
  await tapBack(page)
  await expect(dot).toHaveCount(1)
  await spoil(page, {})
  await row(page, '可以学了').click()
  await tapBack(page)
  await expect(dot).toHaveCount(0)
  await expect.poll(() => read).toHaveLength(2)
  expect(read).toMatchObject([{ msgId: expect.any(Number) }, { msgId: read[0].msgId }])
  await tapBack(page)
  await expect(bell).not.toHaveClass(/unread/)
  await tab(page, '首页').click()
  await expect(bell).not.toHaveClass(/unread/)
})

test('the dot goes with the account, also when a count comes late', async ({ page }) => {
  await answer(page, 'countUnReadMsgByUserId', 3)
  await page.goto('/pages/my/my')
  const bell = page.locator('.bell:visible')
  await expect(bell).toHaveClass(/unread/)
  const late = await hold(page, 'countUnReadMsgByUserId')
  await tab(page, '首页').click()
  await tab(page, '我的').click()
  await late.asked
  await tab(page, '设置').click()
  await page.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page.getByText('点击登录')).toBeVisible()
  await late.release()
  await expect(bell).not.toHaveClass(/unread/)
})

test('a message opens what it is about', async ({ page }) => {
  const targets = [
    { msgTitle: '自带页面', msgCategory: 6, linkUrl: '/pages/my/coupon/coupon', opens: '/pages/my/coupon/coupon' },
    { msgTitle: '通宝', msgCategory: 1, linkUrl: '', opens: '/pages/my/integral/integral' },
    { msgTitle: '优惠券', msgCategory: 2, linkUrl: null, opens: '/pages/my/coupon/coupon' },
    { msgTitle: '留言', msgCategory: '3', opens: '/pages/comment/comment-app' },
    { msgTitle: '新课', msgCategory: 4, linkUrl: 1, courseId: 2, opens: '/pages/my/account-balance/curriculum?courseId=2&isFooterShow=true' },
    { msgTitle: '没买的课', msgCategory: 4, linkUrl: '3', courseId: 2, opens: '/pages/my/account-balance/curriculum?courseId=2&isFooterShow=true' },
    { msgTitle: '认证', id: 6, msgCategory: 5, opens: '/pages/my/physician-certification/physician-certification?isCertified=0' },
    { msgTitle: '停机', id: 8, msgCategory: 5 },
    { msgTitle: '会员', msgCategory: 6, linkUrl: '' },
    { msgTitle: '没有这一页', msgCategory: 2, linkUrl: '/pages/nowhere' },
  ]
  await deliver(page, ...targets)
  const opened = watchCalls(page, 'updateMsgInStationClickStatus')
  const checks = watchCalls(page, 'checkCoursePay4App')
  await page.goto(messages)
  for (const [index, { msgTitle, opens }] of targets.entries()) {
    await message(page, msgTitle).click()
    await expect.poll(() => opened.at(-1)).toMatchObject({ recordId: 500 + index })
    await expect(page).toHaveURL(opens ?? messages)
    if (opens)
      await page.goBack()
    await expect(page).toHaveURL(messages)
  }
  expect(checks).toMatchObject([{ courseId: 2 }])
})

test('an owned course opens in silence, and never over the page that the learner has gone on to', async ({ page }) => {
  await followSound(page)
  await deliver(page, { msgTitle: '买了的课', msgCategory: 4, linkUrl: 3, courseId: 2 })
  await answer(page, 'checkCoursePay4App', 1)
  // else the study page plays by itself
  await spoil(page, { getCourseContents4App: 'fail' })
  const records = watchCalls(page, 'courseMaterialRecord')
  await page.goto('/bench/now-playing')
  await page.getByRole('button', { name: '播放' }).click()
  await sounds(page)
  await followLink(page, messages)

  const late = await hold(page, 'checkCoursePay4App')
  await message(page, '买了的课').click()
  await late.asked
  await tapBack(page)
  await late.release()
  await expect(page).toHaveURL('/bench/now-playing')
  await sounds(page)

  await followLink(page, messages)
  await message(page, '买了的课').click()
  await expect(page).toHaveURL('/pages/listening/curriculum/curriulum-detail-video?courseId=2')
  await isSilent(page)
  await expect.poll(() => records.map(({ type }) => type)).toContain(3)
})

test('no messages are not the same as messages that did not come', async ({ page }) => {
  await spoil(page, { selectMsgInStationListByUserId: 'fail' })
  await page.goto('/pages/my/news/news')
  const again = page.getByRole('button', { name: '再试一次' })
  await expect(again).toBeVisible()
  await expect(page.getByText('暂无消息')).toBeHidden()
  await spoil(page, {})
  await again.click()
  await expect(page.getByText('暂无消息')).toBeVisible()
})
