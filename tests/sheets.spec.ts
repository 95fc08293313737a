import type { Page } from '@playwright/test'
import { expect, followLink, readAloud, signedIn, test } from './app'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name })

/** With a page below, to which the back key leads. */
async function openCourse(page: Page) {
  await page.goto('/pages/listening/courses')
  await page.getByRole('link', { name: /本草入门/ }).last().click()
}

test('what asks a guest to sign in goes with its page', async ({ page }) => {
  await openCourse(page)
  await button(page, '立即购买').click()
  await expect(dialog(page, '登录')).toBeVisible()
  await followLink(page, 'redade://pages/my/setup/about')
  await expect(page).toHaveTitle('关于我们')
  await expect(dialog(page, '登录')).toHaveCount(0)
  await page.goBack()
  await button(page, '立即购买').click()
  await button(page, '马上登录').click()
  await expect(page).toHaveURL('/pages/login/login')
  await expect(dialog(page, '登录')).toHaveCount(0)
})

test.describe('a learner', () => {
  // eslint-disable-next-line no-empty-pattern
  test.use({ storage: async ({}, use) => use(signedIn()), courses: [4] })

  for (const way of ['Escape', 'the back key']) {
    test(`closes one sheet after the other with ${way}, and finds the place again`, async ({ page }) => {
      const close = () => way === 'Escape' ? page.keyboard.press('Escape') : page.goBack()
      await openCourse(page)
      await button(page, '立即购买').press('Enter')
      const purchase = dialog(page, '购买课程')
      const agreement = purchase.getByRole('button', { name: /^遵守/ })
      await agreement.press('Enter')
      await expect(dialog(page, '服务协议')).toBeFocused()
      // everything below is out of reach
      for (let step = 0; step < 4; step++) {
        await page.keyboard.press('Tab')
        await expect(purchase.locator(':focus')).toHaveCount(0)
      }

      await close()
      await expect(dialog(page, '服务协议')).toHaveCount(0)
      await expect(agreement).toBeFocused()
      await close()
      await expect(purchase).toHaveCount(0)
      await expect(button(page, '立即购买')).toBeFocused()
      await expect(page).toHaveTitle(/本草入门/)
    })
  }

  test('finds nothing but the open sheet without sight, with a way out and the place for messages', async ({ page }) => {
    await page.goto('/pages/my/account-balance/curriculum?courseId=2')
    await button(page, '立即购买').click()
    await dialog(page, '购买课程').getByRole('button', { name: /^遵守/ }).click()
    await expect.poll(() => readAloud(page)).toEqual(['button 关闭', 'status', 'status'])
    await dialog(page, '服务协议').getByRole('button', { name: '关闭' }).press('Enter')
    await expect(dialog(page, '服务协议')).toHaveCount(0)
  })

  test('sees the page stay where it is while a sheet slides in with the field to write in', async ({ page }) => {
    await page.emulateMedia({ reducedMotion: 'no-preference' })
    await page.goto('/pages/listening/curriculum/curriulum-detail-video?courseId=4')
    const places = await page.locator('.layer').evaluateHandle((layer) => {
      const places = new Set<number>()
      const note = () => requestAnimationFrame(note) && places.add(layer.getBoundingClientRect().top)
      note()
      return places
    })
    await button(page, '说点什么吧').click()
    await expect(page.getByRole('dialog').getByRole('textbox')).toBeFocused()
    expect(await places.evaluate(places => [...places])).toEqual([0])
  })

  test('reads on beside what opened a sheet when that cannot be used', async ({ page }) => {
    await page.goto('/pages/my/account-balance/account-balance')
    await page.getByRole('radio').first().click()
    await button(page, '确定').click()
    await dialog(page, '支付方式').getByRole('button', { name: '支付宝' }).click()
    await dialog(page, '支付宝').getByRole('button', { name: '取消' }).click()
    await expect(dialog(page, '支付宝')).toHaveCount(0)
    await expect(button(page, '在线客服')).toBeFocused()
  })

  test('closes a sheet with the back key also on a page that came from a link, and then leaves', async ({ page }) => {
    await page.goto('/static/APP.png')
    await page.goto('/pages/my/account-balance/curriculum?courseId=2')
    await button(page, '立即购买').click()
    const agreement = dialog(page, '购买课程').getByRole('button', { name: /^遵守/ })
    await agreement.click()
    await page.goBack()
    await expect(dialog(page, '服务协议')).toHaveCount(0)
    await page.goBack()
    await expect(dialog(page, '购买课程')).toHaveCount(0)
    await expect(page).toHaveTitle(/本草入门/)
    // closed by itself, it leaves no step behind
    await button(page, '立即购买').click()
    await expect(dialog(page, '购买课程')).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(dialog(page, '购买课程')).toHaveCount(0)
    await expect.poll(() => page.evaluate(() => history.state.isSpare)).toBeUndefined()
    await page.goBack()
    await expect(page).toHaveURL('/static/APP.png')
  })

  test('comes from wheel to wheel with the Tab key, not through each of their entries', async ({ page }) => {
    await page.goto('/pages/my/personal-information/personal-information')
    await page.getByText('出生年月').click()
    const sheet = dialog(page, '出生年月')
    await expect(sheet).toBeFocused()
    for (const name of ['关闭', '年', '月', '确定']) {
      await page.keyboard.press('Tab')
      await expect(sheet.locator(':focus')).toHaveAccessibleName(name)
    }
  })

  test('sees what opens from within a row of tabs', async ({ page }) => {
    await page.route('**/checkWriteHomework', route => route.fulfill({ json: { code: 200, msg: '', data: true } }))
    await page.goto('/pages/listening/curriculum/curriulum-detail-video?courseId=4')
    await page.getByRole('tab', { name: '作业' }).click()
    await button(page, '查看解答').click()
    await expect(dialog(page, '查看解答')).toBeInViewport({ ratio: 1 })
  })

  test('is asked nothing any more by a page that is gone', async ({ page }) => {
    await page.goto('/pages/my/setup/setup')
    await button(page, '退出登录').click()
    await expect(page.getByRole('alertdialog')).toBeVisible()
    await followLink(page, 'redade://pages/my/setup/about')
    await expect(page).toHaveTitle('关于我们')
    await expect(page.getByRole('alertdialog')).toHaveCount(0)
    await page.goBack()
    await expect(page).toHaveTitle('设置')
    await expect(button(page, '退出登录')).toBeVisible()
  })
})
