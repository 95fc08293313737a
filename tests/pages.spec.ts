import { expect, signedIn, test } from './app'

const home = '/pages/listening/listening'

test('comes back to a page as it was left, by every road back', async ({ page }) => {
  await page.goto(home)
  await page.getByRole('tab', { name: '诵读' }).click()
  const main = page.locator('[data-page="pages/listening/listening"] main')
  const scrollTop = () => main.evaluate(element => Math.round(element.scrollTop))
  // the click itself scrolls to the row
  const leave = async () => {
    await page.locator('.row:visible').nth(5).click()
    return scrollTop()
  }

  await leave()
  await expect(page.getByText('这一页正在准备中')).toBeVisible()
  await expect(page.locator('.tab-bar')).toBeHidden()
  await page.getByRole('button', { name: '返回' }).click()
  await page.waitForURL(`**${home}`)
  const left = await leave()
  expect(left).toBeGreaterThan(0)
  await page.waitForURL('**/pages/find/audio-album-detail?*')
  await page.goBack()

  await expect(page.getByRole('tab', { name: '诵读' })).toHaveAttribute('aria-selected', 'true')
  expect(await scrollTop()).toBe(left)
  await expect(page.locator('[data-page]')).toHaveCount(1)

  await page.getByRole('link', { name: '我的' }).click()
  await expect(page).toHaveTitle('我的')
  await page.getByRole('link', { name: '首页' }).click()
  expect(await scrollTop()).toBe(left)
})

test('keeps open pages through a reload', async ({ page }) => {
  await page.goto('/pages/my/my')
  await page.getByRole('link', { name: '设置' }).click()
  await expect(page).toHaveTitle('设置')
  await page.reload()
  await expect(page).toHaveTitle('设置')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('登录 / 注册')).toBeVisible()
})

test.describe('on an iPhone', () => {
  test.use({ hasTouch: true, storage: signedIn() })

  test('a swipe from the left edge closes the page', async ({ page }) => {
    await page.goto('/pages/my/my?os=ios')
    await page.getByRole('link', { name: '设置' }).click()
    await expect(page).toHaveTitle('设置')
    const phone = await page.context().newCDPSession(page)
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
      phone.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 400 }] })

    await touch('touchStart', 8)
    for (const x of [40, 60, 70])
      await touch('touchMove', x)
    await new Promise(resolve => setTimeout(resolve, 300))
    await touch('touchMove', 71)
    await touch('touchEnd')
    await expect(page).toHaveTitle('设置')

    await touch('touchStart', 8)
    for (const x of [60, 160, 300])
      await touch('touchMove', x)
    await touch('touchEnd')
    await expect(page).toHaveTitle('我的')
  })
})
