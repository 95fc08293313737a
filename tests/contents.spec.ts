import type { Page } from '@playwright/test'
import { answer, expect, said, signedIn, spoil, test, watchCalls } from './app'

test.use({ storage: signedIn(), courses: [1, 4] })

const lesson = (page: Page, title: string) => page.locator('section').filter({ has: page.getByText(title, { exact: true }) })
const unfold = (page: Page, title: string) => lesson(page, title).getByRole('button').first().click()
const playing = (page: Page) => page.locator('[aria-current]')
const end = (page: Page) => page.getByRole('button', { name: '播完了' }).click()

test('a course goes on where the learner stopped, and marks how far they are', async ({ page, learner: { userId } }) => {
  for (const [conId, playProcess, duration] of [[4003, 100, 0], [4004, 38, 411]])
    await page.request.post('/sample/data/api/data/playProgress', { data: { userId, courseId: 4, materialId: 402, conId, playProcess, duration } })
  await page.goto('/bench/contents?courseId=4')
  await expect(playing(page)).toContainText('形状：胖瘦、齿痕与裂纹')
  await expect(playing(page)).toContainText('学到 38%')
  await expect(page.locator('output')).toHaveText('形状：胖瘦、齿痕与裂纹 411')
  for (const title of ['舌苔', '二十张舌象']) {
    await end(page)
    await expect(playing(page)).toContainText(title)
  }
  await end(page)
  await expect(lesson(page, '对着镜子练').getByText('学完')).toBeVisible()
  await expect(page.getByRole('img', { name: '学完' })).toHaveCount(3)
})

test('what a lesson holds arrives in that lesson, also when the order was changed meanwhile', async ({ page }) => {
  await page.goto('/bench/contents')
  await expect(playing(page)).toContainText('第一讲')
  await spoil(page, { getUserCourseInfo4AppV3: 'slow' })
  await unfold(page, '阳明与少阳')
  await page.getByRole('button', { name: '正序' }).click()
  await expect(page.locator('section').first()).toContainText('结课')
  await expect(lesson(page, '阳明与少阳')).toContainText('第八讲')
  await expect(page.getByText('第八讲')).toHaveCount(1)
  // the playing order stays the same
  for (const title of ['第二讲', '第三讲', '第四讲']) {
    await end(page)
    await expect(playing(page)).toContainText(title)
  }
})

test('a lesson that does not load stays folded, and loads with the next tap', async ({ page }) => {
  await page.goto('/bench/contents')
  await expect(playing(page)).toBeVisible()
  await spoil(page, { getUserCourseInfo4AppV3: 'fail' })
  await unfold(page, '原文跟读')
  await said(page, '系统错误')
  await spoil(page, {})
  await unfold(page, '原文跟读')
  await expect(lesson(page, '原文跟读')).toContainText('阳明之为病，胃家实是也')
  await page.getByRole('button', { name: '阳明病与少阳病' }).click()
  await expect(lesson(page, '原文跟读')).not.toContainText('阳明之为病，胃家实是也')
})

test('contents that do not load can be asked for again', async ({ page }) => {
  await spoil(page, { getCourseContents4App: 'fail' })
  await page.goto('/pages/listening/curriculum/curriulum-detail-video?courseId=1')
  await expect(page.getByText('没有加载出来')).toBeVisible()
  await spoil(page, {})
  await page.getByRole('button', { name: '再试一次' }).click()
  await expect(playing(page)).toContainText('第一讲')
})

test('a course that is not bought leads to its sales page', async ({ page }) => {
  await page.goto('/bench/contents?courseId=3')
  await expect(page).toHaveURL('/pages/my/account-balance/curriculum?courseId=3&isFooterShow=true')
})

test('a category that holds one lesson shows what is in it', async ({ page }) => {
  await page.goto('/bench/contents')
  await expect(playing(page)).toBeVisible()
  await page.getByRole('button', { name: '跟读', exact: true }).click()
  await expect(page.locator('section')).toHaveCount(1)
  await expect(lesson(page, '原文跟读')).toContainText('阳明之为病，胃家实是也')
})

test('the audio list plays in its own order, and keeps the category that is shown', async ({ page }) => {
  await page.goto('/bench/contents')
  await page.getByRole('button', { name: '跟读', exact: true }).click()
  await page.getByRole('tab', { name: '音频' }).click()
  await page.getByRole('button', { name: '第十讲' }).click()
  await expect(playing(page)).toContainText('第十讲')
  await end(page)
  await expect(playing(page)).toContainText('太阳之为病')
  await page.getByRole('tab', { name: '目录' }).click()
  await expect(page.getByRole('button', { name: '跟读', exact: true })).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: '太阳病，发热' }).click()
  await expect(page.getByRole('button', { name: '全部', exact: true })).toHaveAttribute('aria-pressed', 'true')
})

test('a live lesson follows its state, and opens once it is unlocked', async ({ page }) => {
  await page.clock.install()
  const calls = watchCalls(page, 'getCourseContents4App')
  await page.goto('/bench/contents')
  await page.getByRole('button', { name: '直播', exact: true }).click()
  const last = lesson(page, '结课：一起画一张六经地图')
  await expect(last).toContainText('未开始')
  await last.click()
  await said(page, '请先解锁上一课时')
  await page.route('**/getCourseContents4App', async (route) => {
    const reply = await (await route.fetch()).json()
    Object.assign(reply.data.list.at(-1), { isUnlocked: true, liveSession: { id: 1, liveStatus: 1 } })
    await route.fulfill({ json: reply })
  })
  await page.clock.runFor(5000)
  await expect(last).toContainText('直播中')
  await page.clock.runFor(60_000)
  await expect.poll(() => calls.length).toBe(3)
  await last.click()
  await expect(page).toHaveURL('/pages/live/courseLive')
})

test('a course that opens with a live lesson plays nothing, and unfolds nothing', async ({ page }) => {
  const contents = watchCalls(page, 'getUserCourseInfo4AppV3')
  await page.goto('/bench/contents?materialId=109')
  await expect(lesson(page, '开课见面：这门课怎么学')).toContainText('已结束')
  await expect(playing(page)).toHaveCount(0)
  expect(contents).toEqual([])
})

/** A course of a thousand lessons with a hundred items each. */
async function serveLongCourse(page: Page) {
  const list = Array.from({ length: 1000 }, (_, index) => ({ materialId: index + 1, title: `第${index + 1}课`, conType: 6, isHidden: 0 }))
  const courseAudios = Array.from({ length: 100 }, (_, index) => ({ id: index + 1, title: `第${index + 1}条` }))
  await answer(page, 'getCourseContents4App', { courseName: '千课', list })
  await answer(page, 'getUserCourseInfo4AppV3', { courseAudios })
}

test('a course of a thousand lessons draws those near the window, with the one that plays', async ({ page }) => {
  await serveLongCourse(page)
  await page.goto('/bench/contents?materialId=800&id=7')
  await expect(playing(page)).toBeInViewport()
  await expect(lesson(page, '第800课')).toBeInViewport()
  expect(await page.locator('section').count()).toBeLessThan(200)
  await page.getByRole('main').evaluate(main => main.scrollTo(0, main.scrollHeight))
  await expect(lesson(page, '第1000课')).toBeInViewport()
})

test('a long lesson folds from its middle, and stays in view', async ({ page }) => {
  await serveLongCourse(page)
  await page.goto('/bench/contents?materialId=3&id=90')
  await expect(playing(page)).toBeInViewport()
  await unfold(page, '第3课')
  await expect(playing(page)).toHaveCount(0)
  await expect(lesson(page, '第3课')).toBeInViewport()
})

test('an audio lesson sounds from wherever it is asked to', async ({ page }) => {
  await page.goto('/bench/contents')
  const length = await page.evaluate(async () => {
    const audio = new Audio('/sample/media/pine-moon.mp3')
    audio.muted = true
    audio.currentTime = 60
    await audio.play()
    return [audio.currentTime >= 60, Math.round(audio.duration)]
  })
  expect(length).toEqual([true, 72])
})
