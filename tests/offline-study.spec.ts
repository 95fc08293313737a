import type { Page } from '@playwright/test'
import { expect, signedIn, test, watchCalls } from './app'
import { followSound, moveTo, player, position, press, sounds } from './sound'

const lesson = { courseId: '1', courseTitle: '伤寒论十二讲', duration: '01:12' }
const audio = { ...lesson, type: 0, materialId: 103, unionId: 103, videoAudioId: 1007, title: '喝了水就吐', url: '/sample/media/pine-moon/lesson.mp3' }
const film = { ...lesson, type: 1, materialId: 101, unionId: 101, videoAudioId: 1001, title: '一部书', url: 'film-1001' }

const study = '/pages/listening/curriculum/curriulum-detail-video?courseId=1'
const video = (page: Page) => page.locator('video').last()
const time = (page: Page) => video(page).evaluate((video: HTMLVideoElement) => video.currentTime)

test.use({ storage: signedIn(), courses: [1] })
test.beforeEach(async ({ page }) => {
  await followSound(page)
  await page.goto('/bench/downloads')
  await page.getByLabel('课时').fill(JSON.stringify([audio, film]))
  await page.getByRole('button', { name: '下载' }).click()
  await expect(page.getByRole('listitem')).toHaveText([/完成 100/, /完成 100/])
})

test('what is studied without a network goes on where it was left, and counts once when the network is back', async ({ page, context }) => {
  const sent = watchCalls(page, 'playProgress')
  // right after a restart, and from this phone
  await page.route('**/sample/media/**', route => route.abort())
  await page.goto('/pages/my/download/curriculum/play?courseId=1&videoAudioId=1007&title=伤寒论')
  await sounds(page)
  expect(await page.evaluate(() => window.sound.src)).toContain('blob:')
  await context.setOffline(true)
  await moveTo(page, 30)
  await sounds(page, 30)
  await page.getByRole('button', { name: '一部书' }).click()
  await expect.poll(() => time(page)).toBeGreaterThan(0)
  await video(page).evaluate((video: HTMLVideoElement) => (video.currentTime = 20))
  await expect.poll(() => time(page)).toBeGreaterThan(20)
  await page.getByRole('button', { name: '喝了水就吐' }).click()
  await sounds(page, 30)

  // played to its end, it stays finished though it plays again
  await press(page, '列表循环')
  await moveTo(page, 70)
  await expect.poll(() => position(page)).toBeLessThan(10)
  await press(page, '暂停')
  expect(sent).toEqual([])
  await context.setOffline(false)
  await expect.poll(() => sent).toHaveLength(2)
  expect(sent).toContainEqual(expect.objectContaining({ courseId: '1', materialId: '101', conId: '1001', albumId: '101', conType: 7, playProcess: expect.closeTo(29, -1) }))
  expect(sent).toContainEqual(expect.objectContaining({ courseId: '1', materialId: '103', conId: '1007', albumId: '103', conType: 6, playProcess: 100 }))
  await page.goto(study)
  await expect(page.getByRole('button', { name: '太阳病　蓄水 学完' })).toBeVisible()
  expect(sent).toHaveLength(2)
})

test('with a network, a film plays from this phone, and from the server when its file is broken', async ({ page }) => {
  await page.goto(study)
  await expect.poll(() => time(page)).toBeGreaterThan(0)
  await expect(video(page)).toHaveAttribute('src', /^blob:/)
  await page.evaluate(async () => {
    for await (const folder of (await navigator.storage.getDirectory() as any).values()) {
      const file = folder.kind === 'directory' && await folder.getFileHandle('film.mp4').catch(() => undefined)
      const writer = await file?.createWritable?.()
      await writer?.write('broken')
      await writer?.close()
    }
  })
  await page.reload()
  await expect.poll(() => time(page)).toBeGreaterThan(0)
  await expect(video(page)).toHaveAttribute('src', /^http/)
  await expect(player(page)).toHaveCount(0)
})

test('where no server answers, the learner finds the way to what is on this phone', async ({ page }) => {
  await page.getByLabel('课时').fill(JSON.stringify([{ ...film, videoAudioId: 1002, title: '营卫不和', url: 'film-1002' }]))
  await page.getByRole('button', { name: '下载' }).click()
  await expect(page.getByRole('listitem').nth(2)).toHaveText(/完成 100/)
  await page.route('**/sample/**', route => route.abort())
  await page.goto('/pages/my/my')
  await page.getByRole('link', { name: '我的下载' }).click()
  await page.getByRole('link', { name: '伤寒论十二讲' }).click()
  // the phone believes that there is a network
  await page.getByRole('button', { name: '喝了水就吐' }).first().click()
  await page.getByRole('link', { name: '播放已下载的内容' }).click()
  await sounds(page)
  await expect(player(page).getByRole('heading')).toHaveText('喝了水就吐')
  // the next time, the course goes on where it was left
  await page.getByRole('button', { name: '一部书' }).click()
  await expect.poll(() => time(page)).toBeGreaterThan(0)
  await page.goto(study)
  await page.getByRole('link', { name: '播放已下载的内容' }).click()
  await expect.poll(() => time(page)).toBeGreaterThan(0)
  // or with what follows, though something before it was not heard to its end
  await video(page).evaluate((video: HTMLVideoElement) => {
    video.pause()
    video.currentTime = video.duration - 0.3
  })
  await expect(page.getByRole('slider', { name: '进度' })).toHaveValue('72')
  await page.goto(study)
  await page.getByRole('link', { name: '播放已下载的内容' }).click()
  await expect(page.locator('.name').last()).toHaveText('营卫不和')
})
