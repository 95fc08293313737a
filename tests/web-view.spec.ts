import type { Page } from '@playwright/test'
import { expect, followLink, putFinger, tapBack, test } from './app'
import { origin, turnOn } from './phone'

const survey = 'https://survey.test/answer?paper=12&back=%2Fa%3Fb%3D1%26c%3D2'

test.beforeEach(({ page }) => page.context().route(/^https?:\/\/\w+\.test\/answer/, route => route.fulfill({
  contentType: 'text/html; charset=utf-8',
  body: '<h1>桂枝汤自测</h1><p><a href="/answer?next">下一题</a><p><a href="/answer" target="_top">占满窗口</a>',
})))

const webPage = (page: Page) => page.frameLocator('iframe')

/** Opens a link while the app shows its home tab. */
async function openFromHome(page: Page, link: string, query = '') {
  await page.goto(`/pages/listening/listening${query}`)
  await expect(page.getByRole('tab', { name: '文章' })).toBeVisible()
  await followLink(page, link)
  await expect(webPage(page).getByText('桂枝汤自测')).toBeVisible()
}

for (const [name, bar] of [['webView', '网页'], ['questionnaire', '答题结果'], ['homework', '课后自测']] as const) {
  test(`${name} shows the whole address in its place, below the name of its host`, async ({ page }) => {
    const asked = page.waitForRequest(/^https:..survey/)
    await page.goto(`/pages/webView/${name}?src=${survey}`)
    expect((await asked).url()).toBe(survey)
    await expect(webPage(page).getByText('桂枝汤自测')).toBeVisible()
    await expect(page.getByRole('heading')).toHaveText([bar])
    await expect(page.getByText('survey.test')).toBeVisible()
    expect(await page.locator('iframe').boundingBox()).toEqual({ x: 0, y: 80, width: 390, height: 744 })

    const opened = page.waitForEvent('popup')
    await page.getByRole('button', { name: '用浏览器打开' }).click()
    await (await opened).waitForURL(survey)
  })
}

for (const src of ['', 'javascript:alert(1)', 'data:text/html,hello', '/pages/my/my']) {
  test(`opens no address like "${src}"`, async ({ page }) => {
    await page.goto(`/pages/webView/webView?src=${encodeURIComponent(src)}`)
    await expect(page.getByText('这个网址打不开')).toBeVisible()
    await expect(page.locator('iframe')).toHaveCount(0)
    await tapBack(page)
    await page.waitForURL('**/pages/listening/listening')
  })
}

test('sends an http address to the browser when the app itself is secure', async ({ page, baseURL }) => {
  await page.route('https://app.test/**', async route =>
    route.fulfill({ response: await route.fetch({ url: route.request().url().replace('https://app.test', baseURL!) }) }))
  await page.goto('https://app.test/pages/webView/webView?src=http://survey.test/answer')
  const opened = page.waitForEvent('popup')
  await page.getByRole('button', { name: '用浏览器打开' }).click()
  await (await opened).waitForURL('http://survey.test/answer')
  // the app may still be preloading pages
  await page.unrouteAll({ behavior: 'ignoreErrors' })
})

test('goes back past all that was opened within the web page', async ({ page }) => {
  await openFromHome(page, `redade://pages/webView/homework?src=${survey}`)
  for (const _ of [1, 2]) {
    const next = page.waitForResponse(/next/)
    await webPage(page).getByText('下一题').click()
    await next
  }
  await tapBack(page)
  await page.waitForURL('**/pages/listening/listening')
  await page.reload()
  await expect(page).toHaveTitle('首页')
})

test('a web page cannot put itself in the place of the app', async ({ page }) => {
  await page.goto(`/pages/webView/homework?src=${survey}`)
  // the browser logs the blocked attempt as an error
  page.removeAllListeners('console')
  const refused = page.waitForEvent('console', message => message.text().includes('sandboxed'))
  await webPage(page).getByText('占满窗口').click()
  await refused
  await expect(page).toHaveTitle('课后自测')
})

test('on an iPhone a swipe from the left edge closes the web page', async ({ page }) => {
  await openFromHome(page, `redade://pages/webView/webView?src=${survey}`, '?os=ios')
  const finger = await putFinger(page, [6, 400])
  await finger.move([60, 400])
  await finger.move([300, 400])
  // the page follows the finger; a browser's own gesture would not move it
  await expect(page.locator('.layer.held')).toHaveCount(2)
  await finger.lift()
  await page.waitForURL('**/pages/listening/listening')
})

test('on a phone every web page has a window of its own, and closing it leads back', async ({ page }) => {
  const phone = await turnOn(page)
  await page.goto(`${origin}/pages/webView/webView?src=${survey}`)
  await expect.poll(() => phone.calls).toContainEqual({ name: 'Browser.open', options: { url: survey } })
  await expect(page.locator('iframe')).toHaveCount(0)
  await phone.tell('Browser browserFinished')
  await page.waitForURL('**/pages/listening/listening')
})
