import { aes_encrypt } from '../src/common/cipher'
import { expect, followLink, signedIn, test } from './app'

test.use({ storage: signedIn(), courses: [1] })

const lesson = new URLSearchParams({ courseId: aes_encrypt(2), conId: aes_encrypt(200), materialId: aes_encrypt(201) })

/** Pages that hear of more than their own taps: of sounds, of time, of the phone. */
for (const path of [
  '/pages/login/login',
  '/pages/my/account-balance/curriculum?courseId=2',
  '/pages/listening/curriculum/curriulum-detail-video?courseId=1',
  `/pages/play/audio/audio?conType=6&${lesson}`,
  '/pages/play/video/audition-video?courseId=1&conType=7&conId=101&materialId=101',
  '/pages/homework/homework?courseId=1&materialId=31',
  '/bench/pay',
]) {
  const name = path.split('?')[0]!
  test(`${name} leaves no listener behind`, { tag: name.endsWith('/curriculum') ? '@oldest' : [] }, async ({ page }) => {
    const browser = await page.context().newCDPSession(page)
    await browser.send('Performance.enable')
    const countListeners = async () => {
      await browser.send('HeapProfiler.collectGarbage')
      const { metrics } = await browser.send('Performance.getMetrics')
      return metrics.find(({ name }) => name === 'JSEventListeners')!.value
    }
    await page.goto('/pages/my/my')
    const opened = page.locator(`[data-page="${name.slice(1)}"]`)
    const openAndClose = async (times: number) => {
      for (let time = 0; time < times; time++) {
        await followLink(page, `redade:/${path}`)
        await expect(opened.locator('main')).toBeVisible()
        await page.goBack()
        await expect(opened).toHaveCount(0)
      }
    }
    // what the whole app needs comes with the first
    await openAndClose(2)
    const before = await countListeners()
    await openAndClose(4)
    await expect.poll(async () => await countListeners() - before).toBeLessThan(4)
  })
}
