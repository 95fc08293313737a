import type { Page } from '@playwright/test'
import { answer, expect, followLink, hold, loseReply, said, signedIn, signIn, spoil, tapBack, test, watchCalls } from './app'

test.use({ storage: signedIn(), permissions: ['clipboard-read', 'clipboard-write'] })

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const ownGifts = '/pages/my/give-friends/give-friends'
const received = '/pages/share/curriculum/curriculum-share?orderNo=1&secretKey=k1'

/** Buys a course for a friend, as the confirm-order page does. */
async function payForFriend(page: Page, token: string, courseId: number, amount: number) {
  const reply = await page.request.post('/sample/course/api/course/pay/createOrderV2', { data: { token, courseId, productType: 1, payType: 4, amount, isForGiving: 1 } })
  return (await reply.json()).data as string
}

/** Sends the gift on the open page, and gives the link that the friend gets. */
async function send(page: Page) {
  await button(page, '微信赠送好友').click()
  const sheet = page.getByRole('dialog', { name: '分享' })
  await expect(sheet.getByRole('button')).toHaveText(['微信好友', '取消'])
  await page.evaluate(() => navigator.clipboard.writeText(''))
  await sheet.getByRole('button', { name: '微信好友' }).click()
  const readLink = () => page.evaluate(() => navigator.clipboard.readText())
  await expect.poll(readLink).not.toBe('')
  await button(page, '取消').click()
  await expect(sheet).toBeHidden()
  return readLink()
}

test('a gift goes from its payment to a friend whose browser has never seen the app', async ({ page, browser, learner: { token } }) => {
  await page.request.post('/sample/mall/api/userAddress/AddUserAddress', { data: { token, name: '林小满', phone: '13800138000', province: '北京市', city: '北京市', county: '东城区', addr: '柳荫街二十四号', isDefault: 1 } })
  await page.goto(`/pages/my/account-balance/curriculum-pay?obj=${encodeURIComponent(JSON.stringify({ courseId: 6, productType: 1, amount: 49, isForGiving: 1 }))}`)
  await button(page, '确认支付￥49').click()
  await page.getByRole('dialog', { name: '支付方式' }).getByRole('button', { name: '荷包' }).click()
  await expect(page.getByText('成功购买1份')).toBeVisible()
  const first = await send(page)
  const link = await send(page)
  expect([first, link]).toEqual(Array.from({ length: 2 }).fill(expect.stringMatching(/^http.*\/pages\/share\/curriculum\/curriculum-share\?orderNo=\d+&secretKey=.+$/)))
  expect(link).not.toBe(first)

  const friend = await (await browser.newContext()).newPage()
  await friend.goto(link)
  await expect(friend).toHaveTitle('小荷送你青穹课程')
  await expect(friend.getByRole('heading', { name: '一篇《四气调神大论》，听完一年' })).toBeVisible()
  await button(friend, '立即领取').click()
  await button(friend, '同意并继续').click()
  await signIn(friend)
  // signing in leads back to the gift
  await expect(friend).toHaveTitle('小荷送你青穹课程')
  await button(friend, '立即领取').click()
  await expect(friend.getByText('礼物收到啦！')).toBeVisible()
  await friend.goto('/pages/my/purchase/purchase-app')
  await expect(friend.getByRole('link', { name: '四气调神大论' })).toContainText('长期有效')

  await button(page, '查看赠送进度 >').click()
  await expect(page.getByRole('link', { name: '四气调神大论' })).toContainText('共一份，已领完')
})

test('a gift that nobody has taken can be sent again from its order', async ({ page, learner: { token } }) => {
  const asked = watchCalls(page, 'giveCourseRecord')
  const orderNo = await payForFriend(page, token, 6, 49)
  await page.goto(ownGifts)
  await page.getByRole('link', { name: '四气调神大论' }).click()
  await expect(page.getByText('共1份，暂未被赠送')).toBeVisible()
  await expect(page.getByText(`订单号：${orderNo}`)).toBeVisible()
  await button(page, '赠送好友').click()
  await spoil(page, { giveCourseRecord: 'fail' })
  await button(page, '微信赠送好友').click()
  await said(page, '服务器开小差了请稍后再试')
  await expect(page.getByRole('dialog', { name: '分享' })).toBeHidden()
  await spoil(page, {})
  await send(page)
  expect(asked).toEqual(Array.from({ length: 2 }).fill(expect.objectContaining({ type: '1', businessId: '6', orderNo })))

  await tapBack(page)
  await expect(page.getByText('共1份，暂未被领取')).toBeVisible()
  await tapBack(page)
  await page.getByRole('link', { name: '四气调神大论' }).click()
  await expect(page.getByText('共1份，暂未被领取')).toBeVisible()
})

test('a gift that was taken says by whom; titles reach its page whole', async ({ page }) => {
  const gift = { orderNo: '77', type: 1, courseId: 7, title: '问&答#100%？', photo: '/static/APP.png?a=1&b=2', price: 89, isRecieved: 2, alias: '小满煮茶', receiveTime: '2026-04-24 13:16' }
  await answer(page, 'getGiveFriendListV2', { records: [gift] })
  await page.goto(ownGifts)
  await page.getByRole('link', { name: gift.title }).click()
  const details = page.locator('[data-page="pages/my/give-friends/give-details"]')
  await expect(details.getByRole('heading', { name: gift.title })).toBeVisible()
  await expect(details.locator('.cover img')).toHaveAttribute('src', gift.photo)
  await expect(details.getByText('共1份，已领完')).toBeVisible()
  await expect(details.getByText('小满煮茶')).toBeVisible()
  await expect(button(page, '赠送好友')).toBeHidden()
})

test('whoever signs in while another learner sends a gift reads nothing of its order', async ({ page, learner: { token } }) => {
  const orderNo = await payForFriend(page, token, 6, 49)
  await page.goto(ownGifts)
  await page.getByRole('link', { name: '四气调神大论' }).click()
  await button(page, '赠送好友').click()
  await spoil(page, { giveCourseRecord: 100 })
  await button(page, '微信赠送好友').click()
  await expect(page).toHaveURL('/pages/login/login')
  await signIn(page)
  await expect(page).toHaveURL(/curriculum\/curriculum/)
  await tapBack(page)
  await expect(page.getByText('没有找到这份礼物')).toBeVisible()
  await expect(page.getByText(orderNo)).toBeHidden()
})

test('whoever signs in after another learner goes forward to no gift of theirs', async ({ page, learner: { token } }) => {
  const orderNo = await payForFriend(page, token, 6, 49)
  await page.goto(ownGifts)
  await page.getByRole('link', { name: '四气调神大论' }).click()
  await expect(page.getByText(orderNo)).toBeVisible()

  const other = await page.context().newPage()
  await other.goto('/pages/login/login')
  await signIn(other)
  await page.waitForURL('**/pages/listening/listening')
  await page.goForward()
  await page.goForward()
  await expect(page).toHaveTitle('赠送订单详情')
  await expect(page.getByText('没有找到这份礼物')).toBeVisible()
  await expect(page.getByText(orderNo)).toBeHidden()
})

test('a gift that is looked for is not handed to who signs in meanwhile', async ({ page }) => {
  await page.goto('/pages/my/account-balance/private-school-pay?trainingCampId=2&isGive=1')
  await page.getByRole('radio', { name: '荷包' }).click()
  await loseReply(page, 'createOrderV2')
  const gifts = await hold(page, 'getGiveFriendListV2')
  await page.getByRole('button', { name: /支付/ }).click()
  await gifts.asked
  await followLink(page, '/pages/login/login')
  await signIn(page)
  await expect(page).toHaveURL(/private-school-pay/)
  await gifts.release()
  await expect(page).toHaveURL(/private-school-pay/)
})

test('who has given nothing is led home', async ({ page }) => {
  await page.goto(ownGifts)
  await expect(page.getByText('暂无订单')).toBeVisible()
  await button(page, '返回首页').click()
  await page.waitForURL('**/pages/listening/listening')
})

test.describe('for visitors', () => {
  test.use({ storage: {} })

  test('a gift is named by its kind', async ({ page }) => {
    for (const [type, title] of [[2, '小荷送你年卡会员'], [3, '小荷送你医塾'], [9, '小荷送你医塾']] as const) {
      await answer(page, 'giftCourseOrderV2', { type, alias: '小荷', title: '礼物' })
      await page.goto(received)
      await expect(page).toHaveTitle(title)
    }
  })

  test('a refusal is heard without a session, and a gift that did not come can still be asked for, until it is gone', async ({ page }) => {
    await spoil(page, { giftCourseOrderV2: 100 })
    await page.goto(received)
    await expect(page).toHaveURL('/pages/login/login')

    await spoil(page, { giftCourseOrderV2: 500, receiveCourseRecord: 700 })
    await page.goto(received)
    await expect(page.getByText('礼物没有加载出来')).toBeVisible()
    const claims = watchCalls(page, 'receiveCourseRecord')
    await button(page, '立即领取').click()
    await said(page, '示例服务器按要求拒绝了这次请求')
    expect(claims).toMatchObject([{ key: 'k1', token: '' }])
    await expect(button(page, '立即领取')).toBeVisible()

    await spoil(page, {})
    await page.reload()
    await expect(page.locator('.friend-page')).toHaveText('没有找到这份礼物，请好友再发一次')
    await expect(page.getByText('没有找到这份礼物')).toHaveCount(1)
  })
})

test.describe('in WeChat', () => {
  test.use({ userAgent: 'Mozilla/5.0 (Linux; Android 15) MicroMessenger/8.0.53' })

  test('a giver who looks at their own gift reads where it is shared', async ({ page, learner: { token } }) => {
    await payForFriend(page, token, 6, 49)
    await answer(page, 'giftCourseOrderV2', { type: 1, alias: '小荷', title: '礼物' })
    const hint = page.getByText('请点击微信右上角分享')
    await page.goto(received)
    await expect(page).toHaveTitle('小荷送你青穹课程')
    await expect(hint).toBeHidden()

    await page.goto(ownGifts)
    await page.getByRole('link', { name: '四气调神大论' }).click()
    await button(page, '赠送好友').click()
    await followLink(page, `redade:/${received}`)
    await expect(hint).toBeVisible()
    await page.mouse.click(195, 600)
    await expect(hint).toBeHidden()
    await expect(page).toHaveTitle('小荷送你青穹课程')
  })
})

test('the invitation leads to the phone\'s store', async ({ page }) => {
  await page.goto('/pages/share/invite/down')
  await expect(page).toHaveTitle('推荐给朋友')
  await expect(page.getByRole('heading', { name: '邀请下载青穹中医APP' })).toBeVisible()
  await button(page, '立即下载').click()
  await page.waitForURL('**/sample/store/android')
})
