import type { Page } from '@playwright/test'
import { answer, doubleTap, expect, loseReply, said, signedIn, tapBack, test, watchCalls } from './app'

test.use({ storage: signedIn() })

const title = (page: Page) => page.getByRole('textbox', { name: '问题标题' })
const about = (page: Page) => page.getByRole('textbox', { name: '问题描述' })
const submit = (page: Page) => page.getByRole('button', { name: '提交' })

test('a question is sent once: after a double tap, and after a lost reply', async ({ page }) => {
  const sent = watchCalls(page, 'secretUserQuestion')
  await page.goto('/pages/secret-code/question')
  await title(page).fill('问')
  await expect(submit(page)).toBeDisabled()
  // some keyboards write past the limit
  await title(page).evaluate((field: HTMLTextAreaElement) => {
    field.value = '问'.repeat(51)
    field.dispatchEvent(new Event('input'))
  })
  await expect(title(page)).toHaveValue('问'.repeat(50))
  await expect(page.getByText('50/50')).toBeVisible()
  await about(page).fill('描述')
  // the phone may end the app meanwhile
  await page.reload()
  await expect(about(page)).toHaveValue('描述')
  await doubleTap(submit(page))
  await said(page, '提交成功')
  await expect(title(page)).toHaveValue('')
  await expect(submit(page)).toBeDisabled()
  expect(sent).toHaveLength(1)

  await loseReply(page, 'secretUserQuestion')
  await title(page).fill('炙甘草和甘草')
  await about(page).fill('有什么不同')
  await submit(page).click()
  await said(page, '提交成功')
  expect(sent).toHaveLength(2)

  await page.getByRole('link', { name: '我的提问' }).click()
  const all = page.getByRole('tabpanel', { name: '全部' })
  await expect(all.locator('h2')).toHaveText(['炙甘草和甘草', '问'.repeat(50)])
  await expect(all.getByText('感谢您的提问，请耐心等待相关秘典更新')).toHaveCount(2)
  await page.getByRole('tab', { name: '已采纳' }).click()
  await expect(page.getByRole('tabpanel', { name: '已采纳' }).getByText('这里还没有提问')).toBeVisible()

  await page.getByRole('link', { name: '提问', exact: true }).click()
  await title(page).fill('麻黄要不要去节')
  await about(page).fill('书上写着')
  await submit(page).click()
  await expect(title(page)).toHaveValue('')
  await tapBack(page)
  await page.getByRole('tab', { name: '全部' }).click()
  await expect(all.locator('h2')).toHaveCount(3)
})

test('an answer is a text, or an entry that stands alone', async ({ page }) => {
  await answer(page, 'selectSecretUserQuestionList', [
    { questionTime: '2026-12-20 20:00:00', questionTitle: '第一问', isMatch: 1, replyWay: 1, secretId: 3, secretName: '川贝和浙贝', teacherName: '林素芬', position: '主任药师' },
    { questionTime: '2026-12-19 20:00:00', questionTitle: '第二问', isMatch: 1, replyWay: 2, replyContent: '会在答疑里讲' },
    { questionTime: '2026-12-18 20:00:00', questionTitle: '第三问', isMatch: 0, replyWay: 1 },
  ])
  await page.goto('/pages/secret-code/my-question')
  const rows = page.getByRole('tabpanel', { name: '全部' }).locator('article')
  await expect(rows).toContainText(['已匹配', '小编回复：会在答疑里讲', '感谢您的提问'])
  await expect(rows.nth(1)).toContainText('已回复')
  await expect(rows.nth(2)).not.toContainText(/已匹配|已回复/)
  await expect(rows.first().getByRole('link')).toHaveAttribute('href', /secret-code-details\?secretId=[^&]+&flag=0&isNotNext=true$/)
})
