import type { Page } from '@playwright/test'
import { expect, signedIn, test, watchCalls } from './app'

/** Lets the browser stand for an Android phone whose plugins give these answers, and otherwise empty ones. */
async function onPhone(page: Page, answers: Record<string, object>) {
  await page.addInitScript((answers: Record<string, object>) => {
    const methods = { find: (isMeant: (method: object) => boolean) => ({ rtype: isMeant({ name: 'addListener' }) ? 'callback' : 'promise' }) }
    const plugins = ['App', 'Device', 'KeepAwake', 'Network', 'Preferences', 'ScreenOrientation', 'SplashScreen', 'SystemBars', 'CapacitorWechat']
    Object.assign(window, {
      androidBridge: {},
      Capacitor: {
        PluginHeaders: plugins.map(name => ({ name, methods })),
        nativeCallback: async () => '1',
        nativePromise: async (plugin: string, method: string, options: object) => ({ ...options, ...answers[`${plugin}.${method}`] }),
      },
    })
  }, { 'App.getInfo': { version: '2.0.0' }, 'Network.getStatus': { connected: true, connectionType: 'wifi' }, ...answers })
}

test('WeChat signs in with a code that names the phone app', async ({ page }) => {
  const exchanges = watchCalls(page, 'getUserInfoByWxH5')
  await onPhone(page, { 'CapacitorWechat.isInstalled': { installed: true }, 'CapacitorWechat.auth': { code: `new${Date.now()}.1` } })
  await page.goto('/pages/login/login')
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: '微信登录' }).click()
  await expect(page.getByRole('heading', { name: '绑定手机号后' })).toBeVisible()
  expect(exchanges).toMatchObject([{ code: expect.stringMatching(/^new/), appid: 'wx-test' }])
})

test.describe('without WeChat', () => {
  test.use({ storage: signedIn(), permissions: ['clipboard-read', 'clipboard-write'] })

  test('a phone offers only what it can do', async ({ page }) => {
    await onPhone(page, { 'CapacitorWechat.isInstalled': { installed: false } })
    await page.goto('/bench/pay')
    await page.getByRole('button', { name: '购买' }).click()
    await expect(page.getByRole('dialog', { name: '支付方式' }).locator('.methods').getByRole('button')).toHaveText(['荷包'])

    await page.goto('/bench/share')
    await page.getByRole('button', { name: '分享', exact: true }).click()
    const sheet = page.getByRole('dialog', { name: '分享' })
    await expect(sheet.getByRole('button')).toHaveText(['复制链接', '取消'])
    await sheet.getByRole('button', { name: '复制链接' }).click()
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toContain('/pages/find/article?articleid=7')

    await page.goto('/pages/login/login')
    await expect(page.getByRole('button', { name: '获取验证码' })).toBeVisible()
    await expect(page.getByRole('button', { name: '微信登录' })).toBeHidden()
  })
})

test('the splash screen goes as soon as what was seen last stands', async ({ page }) => {
  await onPhone(page, {})
  await page.addInitScript(() => {
    const { Capacitor } = window as any
    const { nativePromise } = Capacitor
    Capacitor.nativePromise = (plugin: string, method: string, options: object) => {
      if (plugin === 'SplashScreen')
        document.documentElement.dataset.splash = method
      return nativePromise(plugin, method, options)
    }
  })
  await page.goto('/')
  await page.waitForFunction(() => localStorage.getItem('homePicture'))
  await page.route('**/assets/index-*.js', () => {})
  await page.goto('/', { waitUntil: 'commit' })
  await expect(page.locator('html')).toHaveAttribute('data-splash', 'hide')
})
