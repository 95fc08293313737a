import type { Page } from '@playwright/test'
import { answer, buyCourses, expect, followLink, said, signedIn, tapBack, test, watchCalls } from './app'

const owned = '/pages/my/purchase/purchase-app'
const study = '/pages/listening/curriculum/curriulum-detail-video'

test.use({ storage: signedIn() })

const course = (name: string) => (page: Page) => page.locator('.layer:not(.covered)').getByRole('link', { name })
const [fourSeasons, tongues, growing] = [course('四气调神'), course('看懂舌头'), course('新课')]

const courses = [
  { courseId: 6, title: '四气调神', price: 49, playProcess: 40, vailDate: '长期有效', payTime: '2026-12-01 10:00', courseStatus: 0, isFinished: 1, curpeople: 8 },
  { courseId: 4, title: '看懂舌头', price: 99, vailDate: '2025-12-24', courseStatus: 1, isFinished: 0, curpeople: 9 },
  { courseId: 1, title: '新课', price: 199, vailDate: '2027-12-24', courseStatus: 0, isFinished: 0, curpeople: 7 },
]

test('each course says how far it is and how long it is open, in both layouts', async ({ page, learner: { token } }) => {
  await buyCourses(page, token, [1])
  const asked = watchCalls(page, 'getCourseOrder')
  await answer(page, 'getCourseOrder', { records: courses })
  await page.goto(owned)
  await expect(page).toHaveTitle('我的订购')
  await expect(fourSeasons(page)).toContainText(/学习进度40%长期有效/)
  await expect(growing(page)).toContainText('有效期至2027-12-24')
  await expect(growing(page).getByRole('img', { name: '更新中' })).toBeVisible()
  await expect(tongues(page).getByRole('img')).toHaveAccessibleName('已过期')
  await tongues(page).click()
  await said(page, '课程已过期')

  await page.getByRole('button', { name: '显示为卡片' }).click()
  await expect(fourSeasons(page)).toContainText('￥49')
  expect(asked).toHaveLength(1)
  await growing(page).click()
  await page.waitForURL(`**${study}?courseId=1&title=*`)
})

test('the course that is heard opens at its lesson, another one as usual', async ({ page, learner: { token } }) => {
  await buyCourses(page, token, [1, 6])
  const records = watchCalls(page, 'courseMaterialRecord')
  await answer(page, 'getCourseOrder', { records: courses })
  for (const [open, address] of [[growing, /courseId=1&title=[^&]+$/], [fourSeasons, /courseId=6&title=[^&]+&materialId=\d+&id=\d+&isCollection=true$/]] as const) {
    await page.goto('/pages/listening/listening')
    await followLink(page, `redade:/${study}?courseId=6`)
    await expect.poll(() => page.evaluate(() => localStorage.courseMaterialRecordId)).toMatch(/\d/)
    const id = await page.evaluate(() => Number(localStorage.courseMaterialRecordId))
    await tapBack(page)
    await followLink(page, `redade:/${owned}`)
    await open(page).click()
    await expect(page).toHaveURL(address)
    await expect.poll(() => records).toContainEqual(expect.objectContaining({ type: 3, id }))
  }
})

test('who has no course is led to them', async ({ page }) => {
  await page.goto(owned)
  await expect(page.getByText('课到用时方恨少 学习一定要赶早')).toBeVisible()
  await page.getByRole('button', { name: '去选课' }).click()
  await page.waitForURL('**/pages/listening/listening')
})

test('who has paid finds the course, and reads once what there is to know of it', async ({ page, learner: { token } }) => {
  await buyCourses(page, token, [3])
  await page.goto('/pages/my/account-balance/success')
  await page.getByRole('button', { name: '查看我的课程>>' }).click()
  const notice = page.getByRole('dialog', { name: '课程通知' })
  await expect(notice).toContainText('有学员群')
  await page.mouse.click(195, 20)
  await notice.getByRole('button', { name: '我知道了' }).click()
  await expect(notice).toBeHidden()
  await expect(course('十四经入门')(page)).toBeVisible()

  await page.reload()
  await expect(course('十四经入门')(page)).toBeVisible()
  await expect(notice).toBeHidden()
})

test('the older list opens what is there, and says when there is nothing', async ({ page, learner: { token } }) => {
  await page.goto('/pages/my/purchase/purchase')
  await expect(page.getByText('您暂时没有订购课程哦')).toBeVisible()
  await buyCourses(page, token, [6])
  await answer(page, 'getCourseOrder', { records: courses })
  await page.reload()
  await expect(tongues(page)).toContainText('有效期：2025-12-24')
  await expect(fourSeasons(page)).toContainText('共8人一起学习')
  await fourSeasons(page).click()
  await page.waitForURL(`**${study}?courseId=6&title=*`)
})
