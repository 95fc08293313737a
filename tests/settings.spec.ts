import type { Page } from '@playwright/test'
import { expect, said, signedIn, spoil, test, watchCalls } from './app'

const life = (page: Page) => page.evaluate(() => JSON.parse(localStorage.lifeData))

async function openSettings(page: Page) {
  await page.goto('/pages/my/my')
  await page.getByRole('link', { name: '设置' }).click()
  await expect(page).toHaveTitle('设置')
}

test('a guest finds nothing to sign out of, and hears when there is no newer version', async ({ page }) => {
  await spoil(page, { checkUpdate: 'none' })
  await openSettings(page)
  await expect(page.getByText('隐私政策')).toBeVisible()
  await expect(page.getByText('注销账号')).toBeHidden()
  await expect(page.getByText('退出登录')).toBeHidden()
  await page.getByRole('button', { name: '版本更新' }).click()
  await said(page, '已是最新版本')
})

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  test('clears the pictures that the browser keeps, and nothing else', async ({ page }) => {
    await openSettings(page)
    const row = page.getByRole('button', { name: '清理缓存' })
    await expect(row).toHaveText(/^清理缓存\s*[\d.]+(KB|M)$/)
    const isKept = () => page.evaluate(() => fetch('/static/motx.png', { cache: 'only-if-cached', mode: 'same-origin' }).then(() => true, () => false))
    expect(await isKept()).toBe(true)
    const before = await life(page)
    await row.click()
    await said(page, '清除成功')
    await expect(row).toHaveText(/^清理缓存\s*0$/)
    await expect.poll(isKept).toBe(false)
    expect(before.token).toBeTruthy()
    expect(await life(page)).toEqual(before)
  })

  test('signs out, and is not signed in again by the next start', async ({ page }) => {
    const calls = watchCalls(page, 'logout')
    await openSettings(page)
    const { userId } = (await life(page)).userBaseInfo
    const signOut = page.getByRole('button', { name: '退出登录' })
    const question = page.getByRole('alertdialog')

    await signOut.click()
    await question.getByRole('button', { name: '取消' }).click()
    // the back key closes the question, not the page
    await signOut.click()
    await page.goBack()
    await expect(question).toBeHidden()
    await expect(page).toHaveTitle('设置')
    expect(calls).toEqual([])

    await spoil(page, { logout: 500 })
    await signOut.click()
    await question.getByRole('button', { name: '确定' }).click()
    await said(page, '示例服务器按要求拒绝了这次请求')
    await expect(signOut).toBeVisible()
    expect((await life(page)).token).toBeTruthy()

    await spoil(page, {})
    await signOut.click()
    await question.getByRole('button', { name: '确定' }).click()
    await expect(page).toHaveTitle('我的')
    expect(calls).toMatchObject([{ userid: userId }, { userid: userId }])
    expect(await life(page)).toEqual({})
    await page.reload()
    await expect(page.getByText('点击登录')).toBeVisible()
  })
})
