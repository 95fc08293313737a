import type { Page } from '@playwright/test'
import type { ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { createServer } from 'node:http'
import { answer, expect, said, spoil, tapBeside, test } from './app'

const offer = (page: Page) => page.getByRole('dialog', { name: '发现新版本' })

async function openOffer(page: Page) {
  await page.goto('/pages/my/setup/setup')
  await page.getByRole('button', { name: '版本更新 V2.0.0' }).click()
  await expect(offer(page)).toBeVisible()
}

/** Serves the package, so that a test can control how much of it has been downloaded. */
async function servePackage(page: Page, size: number) {
  const server = createServer()
  const reply = new Promise<ServerResponse>(resolve => server.once('request', (_, response) => {
    response.writeHead(200, { 'Content-Type': 'application/vnd.android.package-archive', 'Content-Length': size }).flushHeaders()
    resolve(response)
  }))
  await new Promise<void>(resolve => server.listen(0, 'localhost', resolve))
  const { port } = server.address() as AddressInfo
  const asked: string[] = []
  await page.route(/\.apk$/, (route) => {
    asked.push(route.request().url())
    return route.continue({ url: `http://localhost:${port}/` })
  })
  return { asked, send: async (bytes: number) => (await reply).write(Buffer.alloc(bytes, 'PK')), close: () => server.close() }
}

test('the new version is fetched once, with progress, and installed', async ({ page, baseURL }) => {
  const place = await servePackage(page, 2000)
  await openOffer(page)
  await expect(offer(page).getByRole('listitem')).toHaveText(['离线下载更快、更省空间', '修复了一些问题'])
  await offer(page).getByRole('button', { name: '立即更新' }).click()
  const progress = page.getByRole('progressbar')
  await expect(progress).toHaveAttribute('aria-valuenow', '0')
  await expect(offer(page).getByRole('button')).toHaveCount(0)
  await expect.poll(() => place.asked).toHaveLength(1)
  await place.send(500)
  await expect(progress).toHaveAttribute('aria-valuenow', '25')

  // the download continues in the background, and is still shown when the learner comes back
  await page.getByRole('button', { name: '关闭' }).click()
  await expect(offer(page)).toBeHidden()
  await place.send(1499)
  await page.getByRole('button', { name: '版本更新' }).click()
  await expect(progress).toHaveAttribute('aria-valuenow', '99')
  await place.send(1)
  await said(page, '下载完成')
  await said(page, '安装成功')
  await expect(offer(page).getByRole('button', { name: '立即更新' })).toBeVisible()
  expect(place.asked).toEqual([`${baseURL}/sample/store/redade.apk`])
  place.close()
})

test('what does not arrive or is no package is told, and can be tried again', async ({ page }) => {
  await openOffer(page)
  const upgrade = offer(page).getByRole('button', { name: '立即更新' })
  for (const [outcome, told] of [[{ status: 404 }, '更新失败'], [{ body: '<html>' }, '安装失败'], ['lost', '更新失败']] as const) {
    await page.route(/\.apk$/, route => outcome === 'lost' ? route.abort() : route.fulfill(outcome), { times: 1 })
    await upgrade.click()
    await said(page, told)
    await expect(upgrade).toBeVisible()
  }
})

test('an optional update can be put off in every way, a forced one in none', async ({ page }) => {
  await page.goto('/pages/my/my')
  await page.getByRole('link', { name: '设置' }).click()
  const row = page.getByRole('button', { name: '版本更新' })
  const ways = [
    () => offer(page).getByRole('button', { name: '以后再说' }).click(),
    () => page.getByRole('button', { name: '关闭' }).click(),
    () => page.goBack(),
  ]
  for (const putOff of ways) {
    await row.click()
    await expect(offer(page)).toBeVisible()
    await putOff()
    await expect(offer(page)).toBeHidden()
    await expect(page).toHaveTitle('设置')
  }

  await spoil(page, { checkUpdate: 'forced' })
  await row.click()
  await expect(offer(page).getByRole('button')).toHaveText(['立即更新'])
  await expect(page.getByRole('button', { name: '关闭' })).toHaveCount(0)
  await page.goBack()
  await tapBeside(page)
  // the offer can only be tapped while it stands
  await offer(page).getByRole('button', { name: '立即更新' }).click()
  await expect(page.getByRole('progressbar')).toBeVisible()
  await expect(page).toHaveTitle('设置')
})

test('a version of which the server says nothing is offered all the same', async ({ page }) => {
  await answer(page, 'checkUpdate', { isUpdate: true, isPersist: 1, isForce: 0, path: null, updateTitle: null, updateDescription: null })
  await page.goto('/pages/listening/listening')
  await page.getByRole('dialog', { name: '版本更新' }).getByRole('button', { name: '以后再说' }).click()
  await page.getByRole('link', { name: '我的' }).click()
  await expect(page).toHaveTitle('我的')
})

test('opened by its path, the offer leads to the home tab once it is closed', async ({ page }) => {
  await page.goto('/components/update-app/update-app')
  await page.getByRole('dialog', { name: '版本更新' }).getByRole('button', { name: '以后再说' }).click()
  await expect(page).toHaveURL(/listening\/listening/)
  await expect(page.getByText('热门文章')).toBeVisible()
})
