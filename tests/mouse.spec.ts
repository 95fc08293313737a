import { expect, signedIn, test } from './app'

test.use({ hasTouch: false, storage: signedIn() })

test('a mouse pushes cards aside, and opens only the one that it clicks', async ({ page }) => {
  await page.goto('/pages/book/index')
  const cards = page.locator('.book-cards')
  const third = cards.getByRole('link').nth(2)
  // the page heeds a mouse a moment after it stands
  await expect(async () => {
    await third.hover({ position: { x: 40, y: 40 } })
    const { x, y } = (await third.boundingBox())!
    await page.mouse.down()
    await page.mouse.move(x - 110, y + 50, { steps: 5 })
    await page.mouse.up()
    expect(await cards.evaluate(({ scrollLeft }) => scrollLeft)).toBeGreaterThanOrEqual(150)
  }).toPass()

  const address = await third.getAttribute('href')
  await third.click()
  await expect(page).toHaveURL(address!)
  await page.goBack()
  await expect(page).toHaveURL('/pages/book/index')
})

test('the wheel of a mouse turns what lies below it', async ({ page }) => {
  await page.goto('/pages/my/personal-information/personal-information')
  await page.getByText('出生年月').click()
  const months = page.getByRole('slider', { name: '月' })
  await expect(months).toHaveAttribute('aria-valuetext', '01')
  const { x, y } = (await months.boundingBox())!
  await page.mouse.move(x + 20, y + 20)
  // a notch, and a touchpad's many small steps
  for (const [month, steps, size] of [['02', 1, 120], ['03', 10, 5], ['02', 1, -100]] as const) {
    for (let step = 0; step < steps; step++)
      await page.mouse.wheel(0, size)
    await expect(months).toHaveAttribute('aria-valuetext', month)
  }
})

test('a double click starts a film, and one on the film pauses it and plays it again', async ({ page }) => {
  await page.goto('/pages/play/video/audition-video?courseId=1&conType=7&conId=101&materialId=101')
  const film = page.locator('video')
  const isPaused = () => film.evaluate((video: HTMLVideoElement) => video.paused)
  await expect.poll(isPaused).toBe(false)
  await film.evaluate((video: HTMLVideoElement) => video.pause())
  await page.getByRole('region', { name: '视频' }).locator('.start').dblclick({ delay: 100 })
  await page.waitForTimeout(500)
  expect(await isPaused()).toBe(false)
  await page.mouse.dblclick(120, 100, { delay: 100 })
  await page.waitForTimeout(500)
  expect(await isPaused()).toBe(false)
})
