import { aes_encrypt } from '../src/common/cipher'
import { expect, followLink, signedIn, test } from './app'

test.use({ storage: signedIn(), courses: [1] })

const lesson = new URLSearchParams({ courseId: aes_encrypt(2), conId: aes_encrypt(200), materialId: aes_encrypt(201) })

/** Pages that hear of more than their own taps: of sounds, of time, of the phone. And a list of pictures that its learner does not come to see. */
for (const path of [
  '/pages/login/login',
  '/pages/my/account-balance/curriculum?courseId=2',
  '/pages/listening/curriculum/curriulum-detail-video?courseId=1',
  `/pages/play/audio/audio?conType=6&${lesson}`,
  '/pages/play/video/audition-video?courseId=1&conType=7&conId=101&materialId=101',
  '/pages/homework/homework?courseId=1&materialId=31',
  '/bench/pay',
  '/pages/find/article-list',
]) {
  const name = path.split('?')[0]!
  test(`${name} leaves no listener behind`, { tag: /curriculum$|list$/.test(name) ? '@oldest' : [] }, async ({ page }) => {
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
        await expect(opened.locator(name.endsWith('list') ? 'main img' : 'main').first()).toBeVisible()
        await page.goBack()
        await expect(opened).toHaveCount(0)
      }
    }
    // what the whole app needs comes once, and a picture on its way holds its page until it is there. A leak adds up each time
    await openAndClose(2)
    await expect(async () => {
      const before = await countListeners()
      await openAndClose(4)
      await expect.poll(async () => await countListeners() - before, { timeout: 5000 }).toBeLessThan(4)
    }).toPass()
  })
}

test('the first film that plays goes with its page', async ({ page }) => {
  const browser = await page.context().newCDPSession(page)
  await page.goto('/pages/my/my')
  await followLink(page, 'redade://pages/listening/curriculum/curriulum-detail-video?courseId=1')
  const film = page.locator('video')
  await expect.poll(() => film.evaluate((film: HTMLVideoElement) => film.currentTime)).toBeGreaterThan(0)
  await film.evaluate(film => Object.assign(window, { film: new WeakRef(film) }))
  await page.goBack()
  await expect(film).toHaveCount(0)
  await expect.poll(async () => {
    await browser.send('HeapProfiler.collectGarbage')
    return page.evaluate(() => Boolean((window as any).film.deref()))
  }).toBe(false)
})
