import type { Page } from '@playwright/test'
import { answer, expect, leaveApp, returnToApp, signedIn, test, watchCalls } from './app'

const my = '/pages/my/my'
const link = (page: Page, name: string) => page.locator('.layer:not(.covered), .tab').getByRole('link', { name }).first()
const figures = (page: Page) => page.locator('.figures')

test('a guest sees what there is, and signs in for what would be theirs', async ({ page }) => {
  const asked = ['getMyUser', 'countUnReadMsgByUserId', 'getVuRiviCourseLit'].map(name => watchCalls(page, name))
  await page.goto(`${my}?os=ios`)
  await expect(figures(page)).toHaveText(/\*\*\s*荷包\s*\*\*\s*优惠券\(张\)\s*\*\*\s*青穹通宝\(个\)/)
  for (const [name, opens] of [
    ['点击登录', '/pages/login/login'],
    ['荷包', '/pages/login/login'],
    ['我的收藏', '/pages/login/login'],
    ['通宝商城', '/pages/login/login'],
    ['邀请好友', '/pages/my/recommend/recommend'],
    ['设置', '/pages/my/setup/setup'],
  ] as const) {
    await link(page, name).click()
    await expect(page).toHaveURL(opens)
    await page.goBack()
    await expect(page).toHaveURL(/\/pages\/my\/my/)
  }
  expect(asked.flat()).toEqual([])
})

test.describe('signed in', () => {
  test.use({ storage: signedIn() })

  test('the figures follow what the learner does, and every entry leads to its page', async ({ page, learner }) => {
    await page.goto(my)
    await expect(figures(page)).toContainText(/100\.00\s*荷包\s*4\s*优惠券/)
    // a course for nothing, thanks to a coupon
    await page.request.post('/sample/course/api/course/pay/createOrderV2', { data: { token: learner.token, courseId: 13, productType: 1, payType: 4, amount: 0, couponId: 33 } })
    for (const [name, opens] of [
      ['个人信息', '/pages/my/personal-information/personal-information'],
      ['荷包', '/pages/my/account-balance/account-balance'],
      ['优惠券', '/pages/my/coupon/coupon'],
      ['我的收藏', '/pages/my/collection/collection'],
      ['我的下载', '/pages/my/download/download'],
      ['我的留言', '/pages/comment/comment-app'],
      ['邮寄地址', '/pages/shop/address/address'],
      ['我的课程', '/pages/learning/center'],
      ['通宝商城', '/pages/my/integral/integral'],
      ['赠送给好友', '/pages/my/give-friends/give-friends'],
      ['常见问题', '/pages/my/consulting/problem'],
      ['浏览记录', '/pages/my/browsing-history/index'],
    ] as const) {
      await link(page, name).click()
      await expect(page).toHaveURL(opens)
      await page.goBack()
      await expect(page).toHaveURL(my)
    }
    await expect(figures(page)).toContainText(/3\s*优惠券/)
  })

  test('the figures follow coins that come in, and what has changed while the app rested', async ({ page, learner }) => {
    await page.goto(my)
    // for opening the app
    await expect(figures(page)).toContainText(/4\s*优惠券\(张\)\s*3005\s*青穹通宝/)
    await leaveApp(page)
    await page.request.post('/sample/course/api/course/pay/createOrderV2', { data: { token: learner.token, courseId: 13, productType: 1, payType: 4, amount: 0, couponId: 33 } })
    await returnToApp(page)
    await expect(figures(page)).toContainText(/3\s*优惠券/)
  })

  test('members are told by the look of their card, those of one kind also by a ring', async ({ page }) => {
    const card = page.locator('.learner-card')
    for (const [profile, isMember, hasRing] of [
      [{ isVip: 0, isSecretVip: 0 }, false, false],
      [{ isVip: 1, isSecretVip: 0 }, true, true],
      [{ isVip: 1, isSecretVip: 1 }, true, false],
      [{ isVip: 0, isSecretVip: 1 }, true, false],
    ] as const) {
      const alias = `学员${profile.isVip}${profile.isSecretVip}`
      await answer(page, 'getMyUser', { ...profile, alias, face: '', couponNum: 1 })
      await page.goto(my)
      await expect(card).toContainText(alias)
      await expect(card).toHaveClass(isMember ? /member/ : /^learner-card$/)
      await expect(card.locator('.vip')).toHaveCount(hasRing ? 1 : 0)
    }
  })

  test('an iPhone speaks of coupons to those who have some, and sends what was paid once more', async ({ page, learner }) => {
    const orders = watchCalls(page, 'createOrder')
    await page.addInitScript(({ userId }) => {
      const entry = (userId: number, receiptData: string) => ({ userId, data: { courseId: 0, device: 'ios', payType: 3, productType: 2, productId: 'coins.12', amount: 12, receiptData } })
      localStorage.setItem('payArr', JSON.stringify([entry(userId, 'mine'), entry(1, 'theirs')]))
    }, learner)
    await answer(page, 'getMyUser', { alias: '小荷', face: '', formatAccount: '8.00', couponNum: 0, tongBaoNum: 7 })
    await page.goto(`${my}?os=ios`)
    await expect(figures(page)).toHaveText(/8\.00\s*荷包\s*7\s*青穹通宝/)
    await expect.poll(() => orders).toMatchObject([{ receiptData: 'mine' }])
    await expect.poll(() => page.evaluate(() => JSON.parse(localStorage.payArr))).toMatchObject([{ data: { receiptData: 'theirs' } }])
  })
})
