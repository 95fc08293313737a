import type { Page } from '@playwright/test'
import { aes_encrypt } from '../src/common/cipher'
import { expect, followLink, hold, holdHeadset, leaveApp, returnToApp, said, signedIn, silenceUntouched, spoil, swipe, tapBack, test, watchCalls } from './app'
import { followSound, isSilent, moveTo, player, position, press, sounds } from './sound'

test.use({ storage: signedIn(), courses: [1, 2] })

test.beforeEach(({ page }) => followSound(page))

const trial = (query: Record<string, string> = {}) => `/pages/play/audio/audio?${new URLSearchParams({ courseId: aes_encrypt(2), conType: '6', conId: aes_encrypt(200), materialId: aes_encrypt(201), title: '本草入门', ...query })}`
const playing = (page: Page) => page.locator('.lesson-items').last().locator('[aria-current]')

test('a trial lesson is heard, goes on when its page is left, and is found again', async ({ page }) => {
  const records = watchCalls(page, 'courseFreeViewRecord')
  const homework = watchCalls(page, 'homeworkList')
  await page.goto(trial())
  await sounds(page)
  await expect(playing(page)).toContainText('薄荷')
  await page.getByRole('button', { name: /陈皮.*音频/ }).click()
  await expect(playing(page)).toContainText('陈皮')
  await expect(player(page).getByRole('heading')).toHaveText('陈皮放多少年才叫陈')
  await sounds(page)

  await press(page, '倍速')
  await page.getByRole('radio', { name: '1.5倍速' }).click()
  await press(page, '定时')
  await page.getByRole('radio', { name: '10分钟' }).click()
  await moveTo(page, 30)
  await tapBack(page)
  await sounds(page, 31)
  expect(await page.evaluate(() => window.sound.playbackRate)).toBe(1.5)

  await page.getByRole('link', { name: '正在播：陈皮' }).click()
  await expect(playing(page)).toContainText('陈皮')
  await sounds(page, 31)
  await expect(player(page).getByRole('button', { name: '定时' })).toContainText(/09:\d\d/)
  // the address of this page does not contain the lesson's id
  await expect.poll(() => homework.map(({ materialId }) => materialId)).toEqual(['201', '201'])
  const opening = (conId: number) => expect.objectContaining({ courseId: '2', materialId: '201', conType: 6, dataSource: 1, alias: '小荷', conId })
  const closing = { id: expect.any(Number) }
  await expect.poll(() => records).toEqual([opening(2001), closing, opening(2015), closing, opening(2015)])
})

test('what follows a track when its page is gone, and when it is the last', async ({ page }) => {
  await page.goto(trial())
  await sounds(page)
  await tapBack(page)
  await moveTo(page, 72.5)
  await page.getByRole('link', { name: '正在播：陈皮' }).click()
  await expect(playing(page)).toContainText('陈皮')

  await press(page, '定时')
  await page.getByRole('radio', { name: '播放完当前音频' }).click()
  await moveTo(page, 73.5)
  await isSilent(page)
  await expect(player(page)).toContainText('00:00:00')
  await press(page, '播放')
  await sounds(page)
  await expect(playing(page)).toContainText('陈皮')
})

test('the list turns round, and its entries play', async ({ page }) => {
  await page.goto(trial())
  await sounds(page)
  await press(page, '音频列表')
  const list = page.getByRole('dialog', { name: '音频列表' })
  await expect(list.getByRole('button', { name: /｜/ })).toHaveText([/^1｜薄荷/, /^2｜陈皮/])
  await list.getByRole('button', { name: '正序' }).click()
  await expect(list.getByRole('button', { name: /｜/ })).toHaveText([/^1｜陈皮/, /^2｜薄荷/])
  await list.getByRole('button', { name: /陈皮/ }).click()
  await expect(playing(page)).toContainText('陈皮')
  await press(page, '上一个')
  await expect(playing(page)).toContainText('薄荷')
})

test('the lock screen names the track and commands it, also when its page is gone', async ({ page }) => {
  const { command, shown } = await holdHeadset(page)
  await page.goto(trial())
  await expect.poll(shown).toMatch(/^playing 薄荷/)
  await command('nexttrack')
  await expect(playing(page)).toContainText('陈皮')
  await expect.poll(shown).toMatch(/^playing 陈皮/)
  await command('pause')
  await expect.poll(shown).toMatch(/^paused 陈皮/)
  await expect(player(page).getByRole('button', { name: '播放' })).toBeVisible()
  await command('seekto', 40)
  await command('play')
  await sounds(page, 40)
  await tapBack(page)
  await command('previoustrack')
  await expect(page.getByRole('link', { name: '正在播：薄荷' })).toBeVisible()

  // what cannot be loaded does not play there either
  await page.route('**/sample/media/**', route => route.abort())
  await command('nexttrack')
  await expect.poll(shown).toMatch(/^paused 陈皮/)
})

test('a lesson sounds on while the learner is in another app', async ({ page }) => {
  await page.goto(trial())
  await sounds(page)
  await leaveApp(page)
  await moveTo(page, 40)
  await sounds(page, 41)
  await returnToApp(page)
  await expect(player(page)).toContainText(/00:00:4\d/)
  await sounds(page, 42)
})

test('where no sound may come before a tap, the play button waits', async ({ page }) => {
  await silenceUntouched(page)
  await page.goto(trial())
  await expect(player(page)).toContainText('00:01:13')
  await press(page, '播放')
  await sounds(page)
})

test('a finger on the slider is followed, and sought for once', async ({ page }) => {
  await page.goto(trial())
  await sounds(page)
  await page.evaluate(() => {
    document.title = '0'
    window.sound.addEventListener('seeking', () => (document.title = String(Number(document.title) + 1)))
  })
  const { x, y, width, height } = (await player(page).getByRole('slider').boundingBox())!
  const at = (part: number) => [x + 8 + (width - 16) * part, y + height / 2] as const
  await page.mouse.move(...at(0.2))
  await page.mouse.down()
  await page.mouse.move(...at(0.5), { steps: 10 })
  await expect(player(page)).toContainText(/00:00:3[67]/)
  expect(await position(page)).toBeLessThan(20)
  await page.mouse.up()
  await sounds(page, 35)
  await expect(page).toHaveTitle('1')

  // a finger that scrolls the page may begin there, too
  await swipe(page, [...at(0.9)], [x + width * 0.9, y - 300])
  await player(page).getByRole('slider').press('ArrowRight')
  await expect(page).toHaveTitle('2')
  expect(await position(page)).toBeLessThan(60)
})

test('on an iPhone, the edge moves a lesson that has just begun, and closes its page later', async ({ page }) => {
  await page.goto('/pages/my/my?os=ios')
  await followLink(page, trial())
  await sounds(page)
  const { y, height } = (await player(page).getByRole('slider').boundingBox())!
  const swipeFromEdge = () => swipe(page, [20, y + height / 2], [300, y + height / 2])
  await swipeFromEdge()
  await expect.poll(() => position(page)).toBeGreaterThan(40)
  await swipeFromEdge()
  await expect(page).toHaveTitle('我的')
})

test('a lesson that does not load, one of videos and one of articles', async ({ page }) => {
  await spoil(page, { freeMaterialInfo: 'fail' })
  await page.goto(trial())
  await expect(page.getByText('没有加载出来')).toBeVisible()
  await spoil(page, {})
  await page.getByRole('button', { name: '再试一次' }).click()
  await sounds(page)

  await page.goto(trial({ courseId: '1', conType: '7' }))
  await expect(playing(page)).toContainText('第一讲')
  const film = () => page.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
  await expect.poll(film).toBeGreaterThan(0)
  await page.getByRole('button', { name: /第二讲/ }).click()
  await expect(playing(page)).toContainText('第二讲')

  await page.goto(trial({ courseId: '1', conType: '8' }))
  await page.getByRole('button', { name: /图文/ }).first().click()
  await expect(page).toHaveURL(/curriulum-article\?articleid=1\d+&title=/)
})

test('of a trial that lists locked lessons, too, only what can be tried plays', async ({ page }) => {
  await page.route('**/freeMaterialInfo', async (route) => {
    const reply = await (await route.fetch()).json()
    reply.data.chapterMap[0].dataList[0].aliUrl = null
    await route.fulfill({ json: reply })
  })
  await page.goto(trial())
  await sounds(page)
  await expect(playing(page)).toContainText('陈皮')
  await page.getByRole('button', { name: /薄荷/ }).click()
  await said(page, '购买后学习')
  await press(page, '下一个')
  await expect(playing(page)).toContainText('陈皮')
})

test('a lesson that comes when the learner has left stays silent', async ({ page }) => {
  // the page that is being closed stays visible while it slides away
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await page.goto(trial())
  await sounds(page)
  await tapBack(page)
  const reply = await hold(page, 'freeMaterialInfo')
  await page.getByRole('link', { name: '正在播：薄荷' }).click()
  await reply.asked
  const lesson = page.locator('[data-page="pages/play/audio/audio"]')
  await lesson.getByRole('button', { name: '返回' }).click()
  await reply.release()
  await expect(lesson).toHaveCount(0)
  await isSilent(page)
})

test('what sounds as a lesson of its course goes on as a trial, with the records of each', async ({ page }) => {
  const heard = watchCalls(page, 'courseMaterialRecord')
  const tried = watchCalls(page, 'courseFreeViewRecord')
  await page.goto('/bench/course-player?playTime=20')
  await sounds(page, 20)
  await expect.poll(() => page.evaluate(() => localStorage.courseMaterialRecordId)).toMatch(/\d/)
  await followLink(page, `redade:/${trial()}`)
  await expect(playing(page)).toContainText('薄荷')
  await expect.poll(() => tried).toEqual([expect.objectContaining({ conId: 2001 })])
  await sounds(page, 20)
  expect(heard.map(({ type }) => type)).toEqual([0, 1, 3])
})

for (const [place, open] of [
  ['on its own page', (page: Page) => page.goto(trial())],
  ['on the sales page', async (page: Page) => {
    await page.goto('/pages/my/account-balance/curriculum?courseId=2')
    await page.getByRole('button', { name: '试听 3 讲' }).click()
  }],
] as const) {
  test(`what can be tried ${place} still sounds when its address has run out`, async ({ page }) => {
    let signature = 'signed=1'
    await page.route(/\/freeMaterial/, async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, body: (await response.text()).replaceAll('lesson.mp3', `lesson.mp3?${signature}`) })
    })
    await page.route('**/lesson.mp3?*', route => route.request().url().endsWith(signature) ? route.continue() : route.fulfill({ status: 403 }))
    await open(page)
    await sounds(page)
    signature = 'signed=2'
    await page.getByRole('button', { name: '陈皮' }).click()
    await expect(player(page).getByRole('heading')).toContainText('陈皮')
    await sounds(page)
  })
}

test('a lesson that was heard above a film goes on from the headset, and each has its own time', async ({ page }) => {
  const { command } = await holdHeadset(page)
  const records = watchCalls(page, 'courseMaterialRecord')
  const film = page.locator('video')
  const filmAt = () => film.evaluate((video: HTMLVideoElement) => video.paused ? 0 : video.currentTime)
  await page.goto('/pages/listening/curriculum/curriulum-detail-video?courseId=1')
  await expect.poll(filmAt).toBeGreaterThan(1)
  await followLink(page, 'redade://pages/listening/curriculum/curriulum-detail?courseId=1&materialId=103')
  await sounds(page, 1)
  await tapBack(page)
  await isSilent(page)
  await command('play')
  await sounds(page, 2)
  const left = await film.evaluate((video: HTMLVideoElement) => {
    video.play()
    return video.currentTime
  })
  await expect.poll(filmAt).toBeGreaterThan(left + 1)
  await isSilent(page)
  await film.evaluate((video: HTMLVideoElement) => video.pause())
  // each one that begins names its lesson; 1 is a pause and 3 an end
  await expect.poll(() => records.map(({ type, conId }) => conId ?? type)).toEqual([1001, 1, 1007, 1, 3, 1007, 1, 3, 1001, 1])
})

for (const [place, leave, comeBack] of [
  ['below another page', (page: Page) => page.getByRole('button', { name: '搜索' }).click(), (page: Page) => page.goBack()],
  ['while the learner is in another app', leaveApp, returnToApp],
] as const) {
  test(`a lesson that arrives ${place} waits for them to return`, async ({ page }) => {
    await page.goto('/pages/listening/curriculum/curriulum-detail-video?courseId=1')
    await page.getByRole('tab', { name: '音频' }).click()
    const lesson = await hold(page, 'getUserCourseInfo4AppV3')
    await page.getByRole('button', { name: '第十讲' }).click()
    await lesson.asked
    await leave(page)
    await lesson.release()
    await expect(page.locator('.audio-list [aria-current]')).toContainText('第十讲')
    expect(await position(page)).toBeUndefined()
    await comeBack(page)
    await sounds(page)
    // what sounds goes on with what follows
    await leaveApp(page)
    await moveTo(page, 72.5)
    await expect(page.locator('.audio-list [aria-current]')).not.toContainText('第十讲')
    await sounds(page)
  })
}

test('what a text holds to be heard sounds alone, and not below other pages', async ({ page }) => {
  await page.route('**/courseInfoPayBeforeV4', async (route) => {
    const reply = await (await route.fetch()).json()
    reply.data.courseInfoList = [{ content: '<p>先听一段</p><audio controls src="/sample/media/pine-moon.mp3"></audio>' }]
    await route.fulfill({ json: reply })
  })
  await page.goto('/pages/my/account-balance/curriculum?courseId=2')
  const text = page.locator('.rich-text audio')
  const isTextSilent = () => text.evaluate((audio: HTMLAudioElement) => audio.paused)
  const hear = () => text.evaluate((audio: HTMLAudioElement) => audio.play())
  await page.getByRole('button', { name: '试听 3 讲' }).click()
  await sounds(page)
  await hear()
  await isSilent(page)
  await expect(player(page).getByRole('button', { name: '播放' })).toBeVisible()
  await press(page, '播放')
  await sounds(page)
  await expect.poll(isTextSilent).toBe(true)
  await hear()
  await isSilent(page)
  // the phone has buttons of its own
  await page.evaluate(() => window.sound.play())
  await expect.poll(isTextSilent).toBe(true)
  await sounds(page)
  await hear()
  await isSilent(page)
  await followLink(page, 'redade://pages/my/setup/about')
  await expect(page).toHaveURL(/about$/)
  await expect.poll(isTextSilent).toBe(true)
})

test('on the feed, a tap on what is playing leaves the sound alone, and ✕ is its end', async ({ page }) => {
  const records = watchCalls(page, 'courseMaterialRecord')
  // the lesson's page has nothing to play yet
  await page.route('**/getCourseContents4App', () => {})
  await page.goto('/bench/now-playing')
  await page.getByRole('button', { name: '播放', exact: true }).click()
  await sounds(page)
  await page.getByRole('link', { name: '正在播' }).click()
  await page.waitForURL('**/curriulum-detail-video?courseId=1&materialId=2&id=3&isCollection=true')
  await sounds(page, await position(page))
  await page.goBack()
  await page.getByRole('button', { name: '停止播放' }).click()
  await isSilent(page)
  await expect(page.getByRole('link', { name: '正在播' })).toBeHidden()
  await expect.poll(() => records.map(({ type }) => type)).toEqual([0, 1, 3])
})

test.describe('on a page that chooses its lessons', () => {
  test('half an hour of listening earns coins, and a pause does not count', async ({ page }) => {
    const coins = watchCalls(page, 'actionRewardCoin')
    const earned = () => coins.filter(({ taskType }) => taskType === 'watch_video')
    // the count begins anew at midnight
    await page.clock.install({ time: new Date().setHours(8) })
    await page.goto('/bench/course-player')
    // the count begins a moment after the sound
    await sounds(page, 0.2)
    await page.clock.runFor('20:00')
    await press(page, '暂停')
    await isSilent(page)
    const left = await page.evaluate(() => window.sound.currentTime)
    await page.clock.runFor('20:00')
    await press(page, '播放')
    await sounds(page, left + 0.2)
    expect(earned()).toEqual([])
    await page.clock.runFor('10:00')
    await expect.poll(earned).toMatchObject([{ businessId: '2' }])
  })

  test('they follow one another, each with its own record, and start where they were left', async ({ page }) => {
    const records = watchCalls(page, 'courseMaterialRecord')
    await page.goto('/bench/course-player?playTime=20')
    await sounds(page, 20)
    await expect(player(page).getByRole('heading')).toContainText('薄荷')
    await moveTo(page, 72.5)
    await expect(player(page).getByRole('heading')).toContainText('菊花')
    await sounds(page, 20)
    await press(page, '上一个')
    await expect(player(page).getByRole('heading')).toContainText('薄荷')
    await sounds(page, 20)
    await press(page, '暂停')
    await press(page, '上一个')
    await expect(player(page).getByRole('heading')).not.toContainText(/薄荷|菊花/)
    await sounds(page, 20)
    await expect.poll(() => records.map(({ type }) => type)).toEqual([0, 3, 0, 3, 0, 1, 3, 0])
    expect(records[1]).toMatchObject({ playProcess: 100 })

    await press(page, '收藏')
    await expect(player(page).getByRole('button', { name: '已收藏' })).toHaveAttribute('aria-pressed', 'true')
  })

  test('a speed chosen in silence holds when the sound goes on, and for the next lesson', async ({ page }) => {
    await page.goto('/bench/course-player')
    await sounds(page)
    await press(page, '暂停')
    await press(page, '倍速')
    await page.getByRole('radio', { name: '2.0倍速' }).click()
    await isSilent(page)
    await press(page, '播放')
    await sounds(page)
    expect(await page.evaluate(() => window.sound.playbackRate)).toBe(2)
    await press(page, '下一个')
    await sounds(page)
    expect(await page.evaluate(() => window.sound.playbackRate)).toBe(2)
  })

  test('what is no lesson of a course is left to the page', async ({ page }) => {
    await page.goto('/bench/course-player?auditionType=1')
    await sounds(page)
    await press(page, '上一个')
    await press(page, '下一个')
    await moveTo(page, 72.5)
    await expect(page.locator('output')).toHaveText('0,1,3')
    await expect(player(page).getByRole('button', { name: '收藏' })).toBeHidden()
    await press(page, '列表循环')
    await expect(page.getByText('单曲循环')).toBeVisible()
    await press(page, '播放')
    await moveTo(page, 72.5)
    await sounds(page)
    await expect(page.locator('output')).toHaveText('0,1,3')
  })
})
