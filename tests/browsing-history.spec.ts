import { writeIdentifier } from '../src/common/cipher'
import { answer, expect, signedIn, test, watchCalls } from './app'

test.use({ storage: signedIn() })

const history = '/pages/my/browsing-history/index'

test('what was read stands in the history, and opens from there', async ({ page }) => {
  await page.goto(history)
  await expect(page.getByText('暂无浏览记录')).toBeVisible()
  await page.goto('/pages/find/article?articleid=2')
  await expect(page.getByText('去年搬家')).toBeVisible()
  const noted = page.waitForResponse('**/addViewCount')
  await page.goto(`/pages/my/account-balance/secret-code-details?${new URLSearchParams({ secretId: writeIdentifier(7) })}`)
  await expect(page.getByText('加入会员免费看').first()).toBeVisible()
  await noted
  await page.goto(history)
  await expect(page.getByRole('heading', { name: '今天' })).toBeVisible()
  await expect(page.getByRole('link', { name: /^秘典/ })).toHaveCount(1)
  await page.getByRole('link', { name: '文章 陈皮真的越陈越好吗' }).click()
  await expect(page.getByText('去年搬家')).toBeVisible()
  expect(Object.fromEntries(new URL(page.url()).searchParams)).toEqual({ articleid: decodeURIComponent(writeIdentifier(2)), title: '陈皮真的越陈越好吗', isShare: '0' })
})

test('days that the server\'s pages cut through are whole again, however few a page holds', async ({ page }) => {
  const visit = (viewDate: string, viewTime: string, ...titles: string[]) => ({ viewDate, viewTime, listBrowseRecord: titles.map((title, id) => ({ flag: 1, id, title, photo: '' })) })
  const pages = [
    [{ viewDate: '12月20日', listTime: [visit('12月20日', '10:00', '甲', '乙')] }],
    [{ viewDate: '12月20日', listTime: [visit('12月20日', '10:00', '丙'), visit('12月20日', '09:30', '丁')] }],
    [{ viewDate: '12月18日', listTime: [visit('12月18日', '10:00', '戊')] }],
  ]
  const asked = watchCalls(page, 'getBrowseRecordPage')
  await page.route('**/getBrowseRecordPage', route => route.fulfill({ json: { code: 200, msg: '', data: { records: pages[route.request().postDataJSON().pageNo - 1], pages: 3 } } }))
  await page.goto(history)
  await expect(page.getByRole('heading', { level: 2 })).toHaveText(['12月20日', '12月18日'])
  await expect(page.locator('time')).toHaveText(['10:00', '09:30', '10:00'])
  await expect(page.getByRole('link')).toHaveText([...'甲乙丙丁戊'].map(title => new RegExp(`秘典\\s*${title}`)))
  expect(asked).toMatchObject([1, 2, 3].map(pageNo => ({ pageNo, pageSize: 20 })))
  await page.getByRole('link', { name: '甲' }).click()
  await expect(page).toHaveURL(url => url.pathname === '/pages/my/account-balance/secret-code-details' && url.searchParams.get('flag') === '0')
})

test('an empty page in between does not end the history', async ({ page }) => {
  await answer(page, 'getBrowseRecordPage', { records: [{ viewDate: '昨天', listTime: null }], pages: 2 })
  await answer(page, 'getBrowseRecordPage', { records: [], pages: 2 }, 1)
  await page.goto(history)
  await expect(page.getByRole('heading', { name: '昨天' })).toBeVisible()
})
