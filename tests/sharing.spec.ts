import type { Page } from '@playwright/test'
import { arrived, expect, signedIn, spoil, test, watchCalls } from './app'

test.use({ storage: signedIn(), permissions: ['clipboard-read', 'clipboard-write'] })

const sheet = (page: Page) => page.getByRole('dialog', { name: '分享' })
const shares = (page: Page, count: number) => expect(page.getByText(`分享了${count}次`)).toBeVisible()

async function open(page: Page, settings: object, button = '分享') {
  await page.goto(`/bench/share?settings=${encodeURIComponent(JSON.stringify(settings))}`)
  await page.getByRole('button', { name: button, exact: true }).click()
}

test('a share is counted for the page that prepared it, and for no later one', async ({ page }) => {
  const records = watchCalls(page, 'contentShareRecord')
  const coins = watchCalls(page, 'actionRewardCoin')
  const entries = watchCalls(page, 'dealShare')
  await open(page, { conId: 7, isActionRewardCoin: true, secretId: 9 }, '分享文章')
  for (const [index, target] of ['微信朋友圈', '微信好友', 'QQ好友'].entries()) {
    await sheet(page).getByRole('button', { name: target }).click()
    await shares(page, index + 1)
  }
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(new URL('/pages/find/article?articleid=7', page.url()).href)

  await sheet(page).getByRole('button', { name: '取消' }).click()
  await expect(sheet(page)).toBeHidden()
  await page.getByRole('button', { name: '分享', exact: true }).click()
  await sheet(page).getByRole('button', { name: '微信好友' }).click()
  await shares(page, 4)
  await expect.poll(() => records).toMatchObject([2, 1, 3].map(shareType => ({ conId: 7, shareType })))
  await expect.poll(() => entries).toMatchObject([1, 0, 0, 0].map(type => ({ secretId: 9, type })))
  await expect.poll(() => coins.filter(({ taskType }) => taskType === 'share_article')).toMatchObject([7, 7, 7, 7].map(businessId => ({ businessId })))
})

test('without its key nothing is shared, and the next tap asks again', async ({ page }) => {
  const records = watchCalls(page, 'contentShareRecord')
  await spoil(page, { activityPromoteShare: 'fail' })
  await open(page, { activityId: 5 }, '分享文章')
  const friend = sheet(page).getByRole('button', { name: '微信好友' })
  const failed = page.waitForEvent('requestfailed')
  await friend.click()
  await failed
  await shares(page, 0)
  expect(records).toEqual([])

  await spoil(page, {})
  await friend.click()
  await shares(page, 1)
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/articleid=7&key=share-\d+$/)

  // closed before the key arrived
  await spoil(page, { activityPromoteShare: 'slow' })
  const late = page.waitForResponse('**/activityPromoteShare')
  await friend.click()
  await sheet(page).getByRole('button', { name: '取消' }).click()
  await arrived(late)
  await shares(page, 1)
  expect(records).toHaveLength(1)
})

test('what the learner does not send is reported, but earns nothing', async ({ page }) => {
  await page.addInitScript(() => {
    navigator.share = async card => Promise.reject(new DOMException(JSON.stringify(card), 'AbortError'))
  })
  const records = watchCalls(page, 'contentShareRecord')
  await open(page, { header: '赠好友', isWxMomen: false, isQQ: false }, '分享文章')
  await expect(sheet(page).getByRole('button')).toHaveText(['微信好友', '取消'])
  const refused = page.waitForEvent('console', message => message.text().startsWith('fail:'))
  await sheet(page).getByRole('button', { name: '微信好友' }).click()
  expect((await refused).text()).toContain('"title":"陈皮为什么越陈越好","text":"致力于中医成长"')
  await shares(page, 0)
  await expect.poll(() => records).toHaveLength(1)
})

test('friends are invited with the address of the download page', async ({ page }) => {
  await page.goto('/pages/my/recommend/recommend')
  await page.getByRole('button', { name: '推荐给朋友' }).click()
  await expect(sheet(page).getByRole('button')).toHaveText(['微信朋友圈', '微信好友', 'QQ好友', '取消'])
  await sheet(page).getByRole('button', { name: '微信好友' }).click()
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toMatch(/\/pages\/down-app\/down-app$/)
})
