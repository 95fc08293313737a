import { expect, putFinger, signedIn, swipe, test } from './app'

test.use({ storage: signedIn(), courses: [1], viewport: { width: 740, height: 360 } })

test('on a phone held sideways, lessons are chosen beside the film', async ({ page }) => {
  await page.goto('/pages/listening/curriculum/curriulum-detail-video?courseId=1')
  const lesson = page.getByRole('button', { name: '第二讲' })
  await expect(lesson).toBeInViewport({ ratio: 1 })
  await lesson.click()
  await expect(page.getByRole('heading', { name: '第二讲' })).toBeVisible()
  await expect(page.getByLabel('视频', { exact: true })).toBeInViewport({ ratio: 1 })
})

test('a list that was opened there goes on in a window that would hold all of it', async ({ page }) => {
  await page.goto('/pages/find/find')
  const rows = page.getByRole('tabpanel', { name: '推荐' }).locator('.row')
  await expect(rows).toHaveCount(10)
  await page.setViewportSize({ width: 800, height: 1280 })
  await expect(rows).toHaveCount(20)
})

test('a finger that scrolls a row or the page leaves the tab, and one that iPhones take over from a swipe turns it', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  await page.goto('/pages/annual-pass/index')
  const shown = page.locator('.tab-panels').getByRole('tab', { selected: true })
  const row = (await page.getByRole('tabpanel').locator('.sideways').boundingBox())!
  // each as hard as can be: nothing is heard of it before it scrolls
  for (const [from, to] of [[[330, row.y + 20], [110, row.y + 20]], [[330, 700], [230, 400]]] as const) {
    const finger = await putFinger(page, [...from])
    await finger.move([...to])
    await finger.lift()
  }
  await swipe(page, [330, 600], [230, 600])
  await expect(shown).toHaveText('名医经验')

  await (await putFinger(page, [330, 600])).move([230, 620])
  await page.getByRole('tabpanel', { name: '名医经验' }).dispatchEvent('pointercancel', { pointerType: 'touch' })
  await expect(shown).toHaveText('秘典问答')
})
