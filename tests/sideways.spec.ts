import { expect, signedIn, test } from './app'

test.use({ storage: signedIn(), courses: [1], viewport: { width: 740, height: 360 } })

test('on a phone held sideways, lessons are chosen beside the film', async ({ page }) => {
  await page.goto('/pages/listening/curriculum/curriulum-detail-video?courseId=1')
  const lesson = page.getByRole('button', { name: '第二讲' })
  await expect(lesson).toBeInViewport({ ratio: 1 })
  await lesson.click()
  await expect(page.getByRole('heading', { name: '第二讲' })).toBeVisible()
  await expect(page.getByLabel('视频', { exact: true })).toBeInViewport({ ratio: 1 })
})
