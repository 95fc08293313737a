import type { Page } from '@playwright/test'
import { expect, signedIn, spoil, test, watchCalls } from './app'

// each starts a course anew
// eslint-disable-next-line no-empty-pattern
test.use({ storage: async ({}, use) => use(signedIn()) })

// the word of the day's coins would take the place of others
test.beforeEach(({ page }) => page.route('**/actionRewardCoin', route => route.fulfill({ json: { code: 200, msg: '', data: null } })))

const study = (courseId: number, query = '') => `/pages/listening/curriculum/curriulum-detail-video?courseId=${courseId}${query}`
const film = (page: Page) => page.locator('video')
const playing = (page: Page) => page.getByRole('tabpanel', { name: '目录' }).locator('[aria-current]')
const audio = (page: Page) => page.getByRole('region', { name: '音频播放' })
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click()
const panel = (page: Page, name: string) => page.getByRole('tabpanel', { name })
const isPlaying = (page: Page) => expect.poll(() => film(page).evaluate((video: HTMLVideoElement) => !video.paused && video.currentTime > 0)).toBe(true)

async function watchTo(page: Page, seconds: number) {
  await isPlaying(page)
  await film(page).evaluate((video: HTMLVideoElement, seconds) => void (video.currentTime = seconds), seconds)
}

test('lessons follow one another on one page, and the course opens where it was closed', async ({ page }) => {
  const leaves = watchCalls(page, 'getVideoPlaySTS')
  const records = watchCalls(page, 'courseMaterialRecord')
  const openings = watchCalls(page, 'dealAddOrUpdate')
  await page.goto(study(1))
  await expect(page.getByRole('heading', { name: '伤寒论十二讲' })).toBeVisible()
  await expect(playing(page)).toContainText('第一讲')
  await watchTo(page, 71.5)
  await expect(playing(page)).toContainText('第二讲')
  await isPlaying(page)
  expect(leaves).toEqual([{ videoId: 1001 }, { videoId: 1002 }])
  await expect.poll(() => records.map(({ type }) => type)).toEqual([0, 3, 0])
  expect(records[1]).toMatchObject({ id: expect.any(Number), playProcess: 100 })
  expect(openings).toHaveLength(1)

  await watchTo(page, 40)
  await expect.poll(() => page.evaluate(() => localStorage.unsentProgress)).toContain('"duration":4')
  await page.reload()
  await expect(playing(page)).toContainText('第二讲')
  await expect(playing(page)).toContainText('学到 5')
  await isPlaying(page)
  expect(await film(page).evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThanOrEqual(40)
})

test('an end that the server does not hear of leads nowhere, and the lesson can be watched again', async ({ page }) => {
  await page.goto(study(1))
  await spoil(page, { playProgress: 500 })
  await watchTo(page, 71.5)
  await expect.poll(() => film(page).evaluate((video: HTMLVideoElement) => video.ended)).toBe(true)
  await expect(playing(page)).toContainText('第一讲')
  await page.getByRole('button', { name: '播放', exact: true }).click()
  await isPlaying(page)
})

test('audio takes the place of a video, rests below other pages and plays on when the course is left', async ({ page }) => {
  const records = watchCalls(page, 'courseMaterialRecord')
  await page.goto('/pages/listening/listening')
  await page.goto(study(1))
  await isPlaying(page)
  await openTab(page, '音频')
  await page.getByRole('main').evaluate(main => main.scrollTo(0, 300))
  await panel(page, '音频').getByRole('button', { name: '第七讲' }).click()
  await expect(audio(page).getByRole('heading')).toContainText('第七讲')
  await expect(film(page)).toHaveCount(0)
  await expect(audio(page)).toContainText('00:00:02')
  expect(records).toMatchObject([{ type: 0, conId: 1001 }, { type: 3 }, { type: 0, conId: 1007 }])
  await openTab(page, '目录')
  await expect(playing(page)).toBeInViewport()

  await page.getByRole('button', { name: '搜索' }).click()
  await expect(page).toHaveURL('/pages/search/search-course-content?courseId=1&type=1')
  await page.goBack()
  await audio(page).getByRole('button', { name: '播放', exact: true }).click()
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByRole('link', { name: '正在播：第七讲' })).toBeVisible()
})

test('an article is read beside the lesson, which then goes on where it was', async ({ page }) => {
  const records = watchCalls(page, 'courseMaterialRecord')
  await page.goto(study(1))
  await openTab(page, '音频')
  await panel(page, '音频').getByRole('button', { name: '第十讲' }).click()
  await expect(audio(page)).toContainText('00:00:02')
  await openTab(page, '目录')
  await page.getByRole('button', { name: '课外读物' }).click()
  await page.getByRole('button', { name: '桂枝汤后面' }).click()
  // read aloud, it is a sound of its own
  await page.getByRole('region', { name: '音频', exact: true }).getByRole('button', { name: '播放' }).click()
  await expect(page.getByRole('region', { name: '音频', exact: true })).toContainText('00:01')
  await page.getByRole('button', { name: '返回' }).last().click()
  await audio(page).getByRole('button', { name: '播放', exact: true }).click()
  await expect(audio(page)).toContainText('00:00:04')
  await expect(playing(page)).toContainText('第十讲')
  expect(records.slice(2).map(({ type }) => type)).toEqual([0, 1, 2])
})

test('a guest signs in first', async ({ page }) => {
  await page.addInitScript(() => {
    const { lifeData } = localStorage
    localStorage.lifeData = JSON.stringify({ ...JSON.parse(lifeData), token: '' })
  })
  const entries = watchCalls(page, 'dealAddOrUpdate')
  const contents = watchCalls(page, 'getCourseContents4App')
  await page.goto(study(1))
  await expect(page).toHaveURL('/pages/login/login')
  await page.getByRole('button', { name: '返回' }).last().click()
  await page.getByRole('button', { name: '去登录' }).click()
  await expect(page).toHaveURL('/pages/login/login')
  expect(entries).toEqual([{ token: '', courseId: '1' }])
  expect(contents).toEqual([])
})

test('courseware is that of the lesson, or none', async ({ page }) => {
  await page.goto(study(1))
  await openTab(page, '课件')
  await expect(panel(page, '课件')).toContainText('六经像六道门')
  await openTab(page, '目录')
  await spoil(page, { getCourseWareById4App: 'fail' })
  await page.getByRole('button', { name: '第二讲' }).click()
  await openTab(page, '课件')
  await expect(panel(page, '课件')).not.toContainText('六经像六道门')
  await spoil(page, {})
  await panel(page, '课件').getByRole('button', { name: '再试一次' }).click()
  await expect(panel(page, '课件').locator('.rich-text')).not.toBeEmpty()
})

test('homework comes and goes with the lesson, and its answer opens to those who have handed in theirs', async ({ page }) => {
  await page.goto(study(4))
  await openTab(page, '作业')
  await page.getByRole('button', { name: '查看解答' }).click()
  await expect(page.getByText('提交作业才可查看')).toBeVisible()
  await page.getByRole('button', { name: '写作业' }).click()
  await page.getByRole('textbox', { name: '写作业' }).fill('七天里苔从厚变薄，只有第四天例外，那天吃了火锅。')
  await page.getByRole('button', { name: '提交' }).click()
  await expect(panel(page, '作业').getByRole('article').first()).toContainText('那天吃了火锅')
  await page.getByRole('button', { name: '查看解答' }).click()
  await expect(page.getByRole('dialog', { name: '查看解答' })).toContainText('先看光线')

  await page.goto(study(1))
  await openTab(page, '作业')
  await expect(panel(page, '作业')).toContainText('课后测评')
  await openTab(page, '音频')
  await panel(page, '音频').getByRole('button', { name: '第七讲' }).click()
  await expect(page.getByRole('tab', { name: '作业' })).toHaveCount(0)
})

test('a comment is kept until it is sent, and stands first', async ({ page }) => {
  await page.goto(study(13))
  const line = page.getByRole('button', { name: '说点什么吧' })
  const field = page.getByRole('textbox', { name: '留言' })
  const send = page.getByRole('button', { name: '提交' })
  await line.click()
  await field.fill('  ')
  await send.click()
  await expect(page.getByText('先输入留言')).toBeVisible()
  await field.fill('葱白原来不能久煮。')
  await spoil(page, { addCourseComment: 'fail' })
  await send.click()
  await expect(page.getByText('系统错误')).toBeVisible()
  await page.reload()
  await spoil(page, {})
  await expect(line).toHaveText('葱白原来不能久煮。')

  await openTab(page, '互动')
  await page.getByRole('main').evaluate(main => main.scrollTo(0, 2000))
  await line.click()
  await send.dblclick()
  const own = panel(page, '互动').getByRole('article').first()
  await expect(own).toContainText('葱白原来不能久煮。')
  await expect(own).toBeInViewport({ ratio: 0.9 })
  await expect(line).toHaveText('说点什么吧')
  await own.getByRole('button', { name: '删除' }).click()
  await expect(panel(page, '互动')).not.toContainText('葱白原来不能久煮。')
})

test('a lesson is collected, and given up', async ({ page }) => {
  const calls = watchCalls(page, 'courseCollectV2')
  await page.goto(study(1))
  const mark = page.getByRole('button', { name: '收藏' })
  await mark.click()
  await expect(page.getByText('收藏成功')).toBeVisible()
  await expect(mark).toHaveAttribute('aria-pressed', 'true')
  await mark.click()
  await expect(page.getByText('取消收藏')).toBeVisible()
  expect(calls).toMatchObject([{ courseId: 1, materialId: 101, conId: 1001, albumId: 101, status: 0 }, { status: 1 }])
})

test('a course without audio has no list of it', async ({ page }) => {
  await page.route('**/getAllAudioList4AppV2', route => route.fulfill({ json: { code: 200, msg: '', data: { courseAudioList: [] } } }))
  await page.goto(study(1))
  await expect(page.getByRole('tab')).toHaveText(['目录', '课件', '作业', '互动'])
})
