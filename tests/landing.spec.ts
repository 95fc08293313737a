import type { Page } from '@playwright/test'
import { expect, test } from './app'

const iPhone = 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_1 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148'
const android = 'Mozilla/5.0 (Linux; Android 15; Pixel 8) AppleWebKit/537.36 Chrome/131.0.0.0 Mobile Safari/537.36'
const weChat = 'MicroMessenger/8.0.53'

/** For each browser: what the download button opens, how the app is started, and what opens if it is not installed. */
const visitors = [
  { name: 'an iPhone', userAgent: iPhone, download: 'ios', start: ['redade://'], store: 'ios' },
  { name: 'an iPhone in WeChat', userAgent: `${iPhone} ${weChat}`, download: 'ios', start: [], store: 'ios' },
  { name: 'an Android phone', userAgent: android, download: 'redade.apk', start: ['intent://#Intent;scheme=redade;package=io.redade;end'], store: 'android' },
  { name: 'an Android phone in WeChat', userAgent: `${android} ${weChat}`, download: '', start: [], store: 'android' },
]

/** Taps the banner and returns the addresses that the browser then opens. */
async function openBanner(page: Page) {
  const left: string[] = []
  await page.exposeFunction('leave', (url: string) => left.push(url))
  await page.clock.install()
  await page.goto('/components/open-app/open-app')
  const button = page.getByRole('button', { name: '打开青穹' })
  await expect(button).toBeVisible()
  await page.clock.pauseAt(Date.now() + 60_000)
  await page.evaluate(`navigation.addEventListener('navigate', ({ destination }) => leave(destination.url))`)
  await button.click()
  return left
}

for (const { name, userAgent, download, start, store } of visitors) {
  test.describe(`on ${name}`, () => {
    test.use({ userAgent })

    test('the download pages lead to the app', async ({ page }) => {
      await page.clock.install()
      for (const path of ['/pages/down-app/down-app', '/pages/down-app/down-app-original']) {
        await page.goto(path)
        await page.getByRole('button', { name: '点击下载' }).click()
        if (download) {
          await page.waitForURL(`**/sample/store/${download}`)
          continue
        }
        const hint = page.getByText('点击右上角 在浏览器打开')
        await page.clock.runFor(3000)
        await expect(hint).toBeVisible()
        await page.clock.runFor(2000)
        await expect(hint).toBeHidden()
        await expect(page).toHaveURL(path)
      }
    })

    test('the banner starts the app, or leads to its store page', async ({ page, baseURL }) => {
      const left = await openBanner(page)
      await page.clock.runFor(2000)
      await page.waitForURL(`**/sample/store/${store}`)
      expect(left).toEqual([...start, `${baseURL}/sample/store/${store}`])
    })
  })
}

test('whoever went over to the app finds the page as it was', async ({ page }) => {
  const left = await openBanner(page)
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.clock.runFor(5000)
  expect(left).toHaveLength(1)
})

test.describe('where WeChat allows its tag that starts apps', () => {
  test.use({ userAgent: `${android} ${weChat}` })

  test('the tag takes the tap, and without an app the download follows', async ({ page }) => {
    await page.addInitScript(() => {
      const settings: object[] = []
      Object.assign(window, { wx: { settings, config: (given: object) => settings.push(given), ready: (run: () => void) => run(), error() {} } })
      addEventListener('click', ({ target }) => (target as Element).id === 'launch-btn' && (target as Element).dispatchEvent(new Event('error')))
    })
    const asked = page.waitForRequest('**/signature?*')
    await page.goto('/pages/down-app/down-app-original')
    expect(new URL((await asked).url()).searchParams.get('url')).toBe(page.url())
    const tag = page.locator('wx-open-launch-app[appid=sample-wechat-download][extinfo="goods/1234"]')
    await tag.click()
    await expect(page.getByText('点击右上角 在浏览器打开')).toBeVisible()
    expect(await page.evaluate('wx.settings')).toMatchObject([{ appId: 'sample-wechat-app', signature: 'sample', openTagList: ['wx-open-launch-app'] }])
  })
})

test('the payment result speaks with the frame that shows it', async ({ page, baseURL }) => {
  await page.route('**/pay-frame', route => route.fulfill({
    contentType: 'text/html',
    body: '<script>heard = []; onmessage = ({ data }) => heard.push(JSON.parse(data))</script><iframe src="/pages/paySuccess/pay-success" width="375" height="500"></iframe>',
  }))
  await page.goto('/pay-frame')
  const result = page.frameLocator('iframe')
  await expect(result.getByRole('heading', { name: '支付成功' })).toBeVisible()
  await result.getByRole('button', { name: '回到首页' }).click()
  await expect.poll(() => page.evaluate('heard')).toEqual([
    { action: 'onIframeReady', displayStyle: 'SHOW_CUSTOM_PAGE' },
    { action: 'jumpOut', jumpOutUrl: `${baseURL}/` },
  ])

  await page.goto('/pages/paySuccess/pay-success')
  await page.getByRole('button', { name: '回到首页' }).click()
  await expect(page).toHaveTitle('首页')
})
