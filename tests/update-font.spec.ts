import type { Page } from '@playwright/test'
import { expect, tapBeside, test } from './app'

const sheet = (page: Page) => page.getByRole('dialog', { name: '切换文章字体大小' })

/** Opens the sheet, checks which size is marked, and chooses another. */
async function mark(page: Page, marked: string, size: string) {
  await page.getByRole('button', { name: '字体' }).click()
  await expect(sheet(page).getByRole('radio', { checked: true })).toHaveText(new RegExp(marked))
  await sheet(page).getByRole('radio', { name: size }).click()
  await expect(sheet(page).getByRole('radio', { checked: true })).toHaveText(new RegExp(size))
}

test('a text size holds once it is confirmed, for this page, the others and later launches', async ({ page }) => {
  await page.goto('/bench/update-font')
  await mark(page, '小号', '大号')
  await sheet(page).getByRole('button', { name: '取消' }).click()
  await expect(sheet(page)).toBeHidden()
  expect(await page.evaluate(() => localStorage.getItem('fontSizeType'))).toBe(null)

  await mark(page, '小号', '中号')
  await sheet(page).getByRole('button', { name: '确认' }).click()
  await expect(sheet(page)).toBeHidden()
  await expect(page.getByText('这一页 1，别的页 1')).toBeVisible()

  await mark(page, '中号', '大号')
  await tapBeside(page)
  await expect(sheet(page)).toBeHidden()
  await page.reload()
  await expect(page.getByText('这一页 1')).toBeVisible()
  await mark(page, '中号', '小号')
})
