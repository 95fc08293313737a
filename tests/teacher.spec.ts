import type { Page } from '@playwright/test'
import { aes_encrypt, writeIdentifier } from '../src/common/cipher'
import { expect, signedIn, spoil, test, watchCalls } from './app'

/** What a teacher wrote is fetched when the learner has scrolled there. */
const toWritings = (page: Page) => page.getByRole('tab').first().scrollIntoViewIfNeeded()

const teacher = (id: number | string) => `/pages/teacher/details?id=${id}`

test('a teacher opens by a plain or a hidden id, with courses and what they wrote', async ({ page }) => {
  const asked = watchCalls(page, 'getTeacherDetail')
  await page.goto(teacher(aes_encrypt(1)))
  await expect(page.getByRole('heading', { name: '周文海' }).first()).toBeVisible()
  await page.goto(teacher(1))
  await expect(page.getByRole('tab')).toHaveText(['秘典', '明师文章'])
  expect(asked.map(({ id }) => id)).toEqual(['1', '1'])

  await toWritings(page)
  // the members' library is for those who are signed in
  await page.getByRole('link', { name: '同样是用方' }).click()
  await page.getByRole('button', { name: '随便看看' }).click()

  await page.getByRole('tab', { name: '明师文章' }).click()
  const article = page.getByRole('tabpanel', { name: '明师文章' }).getByRole('link').first()
  await article.click()
  await page.waitForURL('**/pages/find/article?articleid=*')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(article).toHaveClass(/read/)
})

test('tabs without entries are not there, and what failed is asked for again', async ({ page }) => {
  await spoil(page, { getTeacherDetail: 'fail' })
  await page.goto(teacher(5))
  await page.getByRole('button', { name: '再试一次' }).click()
  await spoil(page, {})
  await page.getByRole('button', { name: '再试一次' }).click()
  await expect(page.getByRole('heading', { name: '宋立新' }).first()).toBeVisible()
  await expect(page.getByRole('tab')).toHaveText(['明师文章'])
})

test('a text keeps what only looks like a tag', async ({ page }) => {
  const records = [{ secretId: 9, title: '血压', headPortrait: '', teacherName: '', position: '', content: '<p>低于&lt;90或</p><p>高于>140<br>都去看医生</p><script>x</script>', countView: 1 }]
  await page.route('**/getTeacherSecretPage', route => route.fulfill({ json: { code: 200, msg: '', data: { records, total: 1, pages: 1, current: 1 } } }))
  await page.goto(teacher(1))
  await toWritings(page)
  await expect(page.getByRole('link', { name: '血压' }).locator('.description')).toHaveText('低于<90或 高于>140 都去看医生')
})

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  test('opens an entry of the members\' library', async ({ page }) => {
    await page.goto(teacher(1))
    await toWritings(page)
    await page.getByRole('link', { name: '同样是用方' }).click()
    await page.waitForURL('**/secret-code-details?*')
    expect(Object.fromEntries(new URL(page.url()).searchParams)).toEqual({ secretId: writeIdentifier(1), flag: '4', teacherId: writeIdentifier(1) })
  })
})
