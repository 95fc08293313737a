import type { Page } from '@playwright/test'
import { aes_encrypt, writeIdentifier } from '../src/common/cipher'
import { answer, expect, said, signedIn, spoil, tapBack, test, watchCalls } from './app'
import { origin, Refusal, turnOn } from './phone'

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
  await tapBack(page)
  await expect(article).toHaveClass(/read/)
})

test('tabs without entries are not there, and what failed is asked for again', async ({ page }) => {
  await answer(page, 'getTeacherSecretPage', { records: [], total: 0, pages: 0 })
  await spoil(page, { getTeacherDetail: 'fail' })
  const asked = watchCalls(page, 'getTeacherDetail')
  await page.goto(teacher(5))
  const again = page.getByRole('button', { name: '再试一次' })
  await again.click()
  // three times at each try
  await expect.poll(() => asked).toHaveLength(6)
  await again.waitFor()
  await spoil(page, {})
  await again.click()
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

test('only the list that is shown grows', async ({ page }) => {
  const records = Array.from({ length: 20 }, (_, index) => ({ secretId: index, articleId: index, title: `第${index}篇` }))
  for (const name of ['getTeacherSecretPage', 'getTeacherArticlePage'])
    await answer(page, name, { records, pages: 9 })
  const [secrets, articles] = [watchCalls(page, 'getTeacherSecretPage'), watchCalls(page, 'getTeacherArticlePage')]
  const pagesOf = (calls: any[]) => calls.map(({ pageNo }) => pageNo)
  const toEnd = (tab: string) => page.getByRole('tabpanel', { name: tab }).getByRole('link', { name: '第19篇' }).first().scrollIntoViewIfNeeded()
  await page.goto(teacher(1))
  await toWritings(page)
  await toEnd('秘典')
  await expect.poll(() => pagesOf(secrets)).toEqual([1, 2])
  expect(pagesOf(articles)).toEqual([1])
  await page.getByRole('tab', { name: '明师文章' }).click()
  await toEnd('明师文章')
  await expect.poll(() => pagesOf(articles)).toEqual([1, 2])
  expect(pagesOf(secrets)).toEqual([1, 2])
})

test('a guest goes from the list to a teacher, and signs in to try a course', async ({ page }) => {
  await page.goto('/pages/teacher/teacher')
  const cards = page.getByRole('article')
  // not everybody has a course to try
  await expect(cards.nth(3).getByRole('link')).toHaveCount(1)
  await cards.first().getByRole('link', { name: '试听' }).click()
  await page.getByRole('button', { name: '随便看看' }).click()
  await cards.first().getByRole('link', { name: '第1位老师' }).click()
  await expect(page.getByRole('heading', { name: '周文海' }).first()).toBeVisible()
})

test('the picture of a teacher is saved by holding it', async ({ page }) => {
  await page.goto('/pages/teacher/teacher')
  const card = page.getByRole('link', { name: '第1位老师' })
  const save = async () => {
    await card.click({ delay: 700 })
    await page.getByRole('button', { name: '保存图片' }).click()
  }
  const download = page.waitForEvent('download')
  await save()
  await download
  await said(page, '保存到相册成功')
  await page.route('**/sample/pictures/**', route => route.abort())
  await save()
  await said(page, '保存到相册失败')
  await expect(page).toHaveURL('/pages/teacher/teacher')
})

test('who does not let the app save pictures learns where to allow it', async ({ page }) => {
  const phone = await turnOn(page)
  phone.answers['Media.createAlbum'] = () => {
    throw new Refusal('Unable to complete operation; user denied permission request.', 'accessDenied')
  }
  await page.goto(`${origin}/pages/teacher/teacher`)
  const save = async () => {
    await page.getByRole('link', { name: '第1位老师' }).click({ delay: 700 })
    await page.getByRole('button', { name: '保存图片' }).click()
  }
  await save()
  await said(page, '请在设置中开启存储空间权限')
  delete phone.answers['Media.createAlbum']
  await save()
  await said(page, '保存到相册成功')
})

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  test('tries a teacher\'s course from the list', async ({ page }) => {
    await page.goto('/pages/teacher/teacher')
    await page.getByRole('link', { name: '试听' }).first().click()
    await page.waitForURL('**/account-balance/curriculum?courseId=1&isAudition=true')
  })

  test('finds all articles again after reading one, though the next of them did not come', async ({ page }) => {
    await answer(page, 'getTeacherSecretPage', { records: [] })
    const all = Array.from({ length: 50 }, (_, index) => ({ articleId: index, title: `第${index}篇` }))
    let isLost = true
    await page.route('**/getTeacherArticlePage', (route) => {
      const { pageNo, pageSize } = route.request().postDataJSON()
      return isLost && pageNo === 3 ? route.abort() : route.fulfill({ json: { code: 200, data: { records: all.slice((pageNo - 1) * pageSize, pageNo * pageSize) } } })
    })
    const article = (index: number) => page.getByRole('link', { name: `第${index}篇` })
    await page.goto(teacher(1))
    await toWritings(page)
    await article(19).scrollIntoViewIfNeeded()
    await article(39).scrollIntoViewIfNeeded()
    await expect(page.getByText('没有加载出来')).toBeVisible()
    isLost = false
    await article(39).click()
    await page.waitForURL('**/pages/find/article?*')
    await page.goBack()
    await article(39).scrollIntoViewIfNeeded()
    await article(49).scrollIntoViewIfNeeded()
  })

  test('opens an entry of the members\' library', async ({ page }) => {
    await page.goto(teacher(1))
    await toWritings(page)
    await page.getByRole('link', { name: '同样是用方' }).click()
    await page.waitForURL('**/secret-code-details?*')
    expect(Object.fromEntries(new URL(page.url()).searchParams)).toEqual({ secretId: writeIdentifier(1), flag: '4', teacherId: writeIdentifier(1) })
  })
})
