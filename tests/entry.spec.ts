import { arrived, expect, followLink, hold, isKeyed, said, signedIn, spoil, tapBack, test, watchCalls } from './app'
import { origin, turnOn } from './phone'

const home = '**/pages/listening/listening'

/** On how many lines each word of a text stands. */
function linesOfWords({ firstChild: text }: Element) {
  let end = -1
  return text!.textContent!.split('\u200B').map((word) => {
    const range = document.createRange()
    range.setStart(text!, end + 1)
    range.setEnd(text!, end += word.length + 1)
    return range.getClientRects().length
  })
}

test.describe('the first start', () => {
  test.use({ storage: { isPrivacy: false, launchFlag: false, openScreen: null } })

  test('asks for consent, then shows the guide and the opening advertisement', async ({ page }) => {
    const calls: string[] = []
    page.on('request', request => request.url().includes('/api/') && calls.push(request.url()))
    await page.goto('/')
    await page.getByRole('button', { name: '取消' }).click()
    const question = page.getByText('本产品需要同意相关协议后才能使用哦')
    await expect(question).toBeVisible()
    expect(await question.evaluate(linesOfWords), 'no line ends inside a word').not.toContain(2)
    await page.getByRole('button', { name: '我知道了' }).click()

    await page.getByRole('link', { name: '《隐私及个人信息保护政策》' }).click()
    await page.waitForURL('**/pages/my/setup/privacyPolicy')
    await page.goBack()
    expect(calls).toEqual([])

    await page.getByRole('button', { name: '同意并继续' }).click()
    await page.getByRole('button', { name: '立即体验' }).first().click()
    await page.getByRole('button', { name: '跳过' }).click()
    await page.waitForURL(home)
    expect(calls.filter(url => url.endsWith('getAppKey'))).toHaveLength(1)

    await page.goto('/')
    await page.waitForURL(home)
    expect(calls.filter(url => url.endsWith('getAdvertisementV2'))).toHaveLength(1)
  })

  test('on a phone is seen at once, and the back key leaves it', async ({ page }) => {
    const phone = await turnOn(page)
    const asked = () => phone.calls.map(({ name }) => name).sort()
    await page.goto(origin)
    await expect(page.getByRole('button', { name: '同意并继续' })).toBeVisible()
    // nothing tells of the learner or the phone before they agree
    await expect.poll(asked).toEqual(['App.getLaunchUrl', 'ScreenOrientation.lock', 'SplashScreen.hide'])

    // the second tap of a double tap must not close the next question
    await page.getByRole('button', { name: '取消' }).dblclick()
    await page.getByRole('button', { name: '我知道了' }).click()
    await expect(page.getByRole('button', { name: '同意并继续' })).toBeVisible()
    expect(asked()).not.toContain('App.exitApp')
    await phone.tell('App backButton')
    await expect.poll(asked).toContain('App.minimizeApp')
  })

  test('asks nothing more where Android has asked before there was a page', async ({ page }) => {
    const phone = await turnOn(page)
    // by MainActivity.java
    phone.preferences.set('isPrivacy', 'true')
    await page.addInitScript(() => localStorage.clear())
    await page.goto(origin)
    await expect(page.getByRole('button', { name: '立即体验' }).first()).toBeVisible()
  })

  test('leads to a shared page after consent', async ({ page }) => {
    await page.goto('/pages/my/setup/about?from=share')
    await page.getByRole('button', { name: '同意并继续' }).click()
    await page.waitForURL('**/pages/my/setup/about?from=share')
  })
})

test.describe('the opening advertisement', () => {
  test.use({ storage: { openScreen: { date: '2020-01-01', isOpen: true } } })

  test('goes by itself on the sixth second, while the home tab\'s content is on its way', async ({ page }) => {
    const loads = watchCalls(page, 'homeKongListV2')
    await page.clock.install()
    await page.clock.pauseAt(Date.now() + 1000)
    await page.goto('/')
    await expect(page.getByRole('button', { name: '5 跳过' })).toBeVisible()
    await expect.poll(() => loads.length).toBe(1)
    await page.clock.runFor(5000)
    await expect(page.getByRole('button', { name: '0 跳过' })).toBeVisible()
    await page.clock.runFor(1000)
    await page.clock.resume()
    await page.waitForURL(home)
    await expect(page.locator('.content-row h3').first()).toBeVisible()
    expect(loads).toHaveLength(1)
  })

  test('counts a tap and leads on through the home tab', async ({ page }) => {
    const counted = watchCalls(page, 'bannerModalViewAdd')
    await page.goto('/')
    await page.locator('.advertisement').getByRole('link').click()
    await page.waitForURL('**/pages/login/login?advertisementUrl=*')
    expect(new URL(page.url()).searchParams.get('advertisementUrl')).toBe('/pages/my/account-balance/curriculum?courseId=1&isFooterShow=true')
    await expect.poll(() => counted).toMatchObject([{ viewType: 12, id: 1, deviceType: 1 }])
  })

  test('steps aside for a page that a link opens, and coming back goes home', async ({ page }) => {
    await page.clock.install()
    await page.goto('/')
    await expect(page.getByRole('button', { name: '跳过' })).toBeVisible()
    await page.evaluate(() => dispatchEvent(new CustomEvent('newintent', { detail: 'redade://pages/my/purchase/purchase-app' })))
    await page.clock.runFor(10_000)
    await page.waitForURL('**/pages/my/purchase/purchase-app')
    await tapBack(page)
    await page.waitForURL(home)
  })

  test('lets a learner be whom a link led to another tab meanwhile', async ({ page }) => {
    await spoil(page, { getAdvertisementV2: 'slow' })
    await page.goto('/')
    const late = page.waitForResponse('**/getAdvertisementV2')
    await followLink(page, 'redade://pages/private-school/index')
    await page.waitForURL('**/pages/private-school/index')
    await page.clock.install()
    await arrived(late)
    await page.clock.runFor(10_000)
    await expect(page).toHaveURL(/private-school/)
  })

  test('keeps nobody waiting when it is slow', async ({ page }) => {
    const advertisement = await hold(page, 'getAdvertisementV2')
    await page.goto('/')
    await advertisement.asked
    await expect(page).toHaveURL(/listening/)
    await advertisement.release()
    await expect(page.getByRole('button', { name: '跳过' })).toBeHidden()
  })

  test('is left out when its picture is slow', async ({ page }) => {
    let isShown = false
    page.locator('.advertisement').waitFor().then(() => (isShown = true), () => {})
    await page.route(/pictures.*w=699/, () => {})
    await page.goto('/')
    await page.waitForURL(home)
    expect(isShown).toBe(false)
  })

  for (const fault of ['fail', 500] as const) {
    test(`is left out when it cannot be had (${fault})`, async ({ page }) => {
      await spoil(page, { getAdvertisementV2: fault })
      await page.goto('/')
      await page.waitForURL(home)
    })
  }
})

test.describe('a key that is lost at the start', () => {
  test.use({ storage: signedIn() })

  test('brings links and the coin once it comes', async ({ page }) => {
    await spoil(page, { getAppKey: 'fail' })
    const lost = page.waitForEvent('requestfailed')
    await page.goto('/pages/listening/listening')
    await lost
    await page.getByRole('button', { name: '再试一次' }).waitFor()
    await spoil(page, { getAppKey: 'none' })
    await page.getByRole('button', { name: '再试一次' }).click()
    await said(page, '青穹通宝 +5')
    await followLink(page, 'redade://pages/my/setup/about')
    await page.waitForURL('**/pages/my/setup/about')
  })
})

test('a link opens at once while a new key is on its way', async ({ page }) => {
  await page.goto('/pages/listening/listening')
  await isKeyed(page)
  const slow = await hold(page, 'getAppKey')
  await page.reload()
  await slow.asked
  await followLink(page, 'redade://pages/my/setup/about')
  await page.waitForURL('**/pages/my/setup/about')
})

test('a phone that reloads the app hours later does not follow its link again', async ({ page }) => {
  const phone = await turnOn(page)
  phone.answers['App.getLaunchUrl'] = () => ({ url: 'redade://pages/my/setup/about' })
  await page.goto(`${origin}/pages/my/my`)
  await expect(page).toHaveTitle('关于我们')
  await tapBack(page)
  await expect(page).toHaveTitle('我的')
  await page.clock.install()
  await page.reload()
  await page.getByRole('link', { name: '设置' }).waitFor()
  await page.clock.runFor(2000)
  await expect(page).toHaveTitle('我的')
})

test('an iPhone\'s start from a web page is recorded', async ({ page }) => {
  const records = watchCalls(page, 'appStartPath')
  await page.goto('/?os=ios')
  await followLink(page, 'redade://')
  await expect.poll(() => records).toMatchObject([{ jumpUrl: '/pages/listening/listening', dataSource: 2, macAddress: /./ }])
})
