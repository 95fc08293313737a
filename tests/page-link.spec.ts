import { expect, tapBack, test, watchCalls } from './app'

test('a row that opens a page is a link: the keyboard opens it, and the browser can in another tab', async ({ page, context }) => {
  await page.goto('/')
  const row = page.getByRole('link', { name: '陈皮真的越陈越好吗' })
  await row.focus()
  await page.keyboard.press('Enter')
  await page.waitForURL('**/pages/find/article?articleid=*')
  const address = page.url()
  await tapBack(page)

  const other = context.waitForEvent('page')
  await row.click({ modifiers: ['ControlOrMeta'] })
  await (await other).waitForURL(address)
  await expect(page).toHaveURL(/listening/)
})

test('the whole course card leads to the course, but for its button', async ({ page }) => {
  const picks = watchCalls(page, 'addViewCount')
  await page.goto('/pages/listening/courses')
  const card = page.locator('.course-card').first()
  const address = await card.getByRole('link').getAttribute('href')
  await card.click({ position: { x: 60, y: 60 } })
  await page.waitForURL(`**${address}`)
  await tapBack(page)
  await card.getByRole('button', { name: '试听' }).click()
  await expect(page.getByRole('dialog', { name: '登录' })).toBeVisible()
  expect(picks).toEqual([])
})

test('a double tap counts once, while the page that it opens is still on its way', async ({ page }) => {
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  const picks = watchCalls(page, 'addViewCount')
  await page.goto('/pages/listening/courses')
  await page.locator('.picks').getByRole('link').first().dblclick()
  await page.waitForURL('**/pages/my/account-balance/curriculum?*')
  await tapBack(page)
  await expect(page).toHaveTitle('选课中心')
  await expect.poll(() => picks).toHaveLength(1)
})
