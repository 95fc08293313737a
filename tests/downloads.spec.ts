import type { Page } from '@playwright/test'
import { Buffer } from 'node:buffer'
import { readFileSync } from 'node:fs'
import { builtFrom, buyCourses, expect, hold, said, signedIn, tapBack, test } from './app'
import { followSound, player, position, press, sounds } from './sound'

const audio = (id: number, title: string, url: string) => ({ type: 0, courseId: 'audio1', courseTitle: '清晨读《素问》', unionId: 1, videoAudioId: id, title, url, name: 'lesson.mp3', duration: '01:12' })
const film = { type: 1, courseId: '1', courseTitle: '伤寒论十二讲', unionId: 101, videoAudioId: 1001, title: '第一讲', url: 'film-1001', name: '/_doc/film-1001', duration: '01:12' }
const pine = audio(101, '上古天真论', '/sample/media/pine-moon/lesson.mp3')
const bamboo = audio(102, '四气调神大论', '/sample/media/bamboo-spring/lesson.mp3')

async function download(page: Page, ...lessons: object[]) {
  await page.getByLabel('课时').fill(JSON.stringify(lessons))
  await page.getByRole('button', { name: '下载', exact: true }).click()
}
const row = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title }).getByRole('button').first()
const open = (page: Page, title: string) => page.getByRole('link', { name: `播放${title}` }).click()
const isFinished = (page: Page, ...titles: string[]) => Promise.all(titles.map(title => expect(row(page, title)).toHaveText(`${title} 完成 100`)))

test.use({ storage: signedIn() })
test.beforeEach(({ page }) => followSound(page))

test('what was downloaded plays after a restart, without a network', async ({ page, context }) => {
  await page.goto('/bench/downloads')
  await download(page, pine, bamboo, film)
  await isFinished(page, '上古天真论', '四气调神大论', '第一讲')
  await page.reload()
  await isFinished(page, '上古天真论', '四气调神大论', '第一讲')

  await context.setOffline(true)
  const tapped = Date.now()
  await open(page, '四气调神大论')
  await sounds(page)
  expect(Date.now() - tapped).toBeLessThan(3000)
  await expect(player(page).getByRole('heading')).toHaveText('四气调神大论')
  await press(page, '下一个')
  await expect(player(page).getByRole('heading')).toHaveText('上古天真论')
  await sounds(page)
  await press(page, '上一个')
  await expect(page.locator('[aria-current]')).toContainText('上古天真论')

  await tapBack(page)
  await open(page, '第一讲')
  await expect.poll(() => page.locator('video').last().evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
  expect(await position(page)).toBeUndefined()
})

test('a film that comes as a playlist is kept with all its pieces', async ({ page, context }) => {
  await page.route('**/video/playInfo*', route => route.fulfill({ json: { PlayInfoList: { PlayInfo: [{ Definition: 'HD', Format: 'm3u8', Encrypt: 0, PlayURL: new URL('/sample/media/spring.m3u8', page.url()).href }] } } }))
  await page.goto('/bench/downloads')
  await download(page, film)
  await isFinished(page, '第一讲')
  await page.reload({ waitUntil: 'networkidle' })
  await isFinished(page, '第一讲')
  await context.setOffline(true)
  await open(page, '第一讲')
  await expect.poll(() => page.locator('video').last().evaluate((video: HTMLVideoElement) => video.currentTime)).toBeGreaterThan(0)
})

test('a film that only its service can play is refused with the reason', async ({ page }) => {
  await page.route('**/video/playInfo*', route => route.fulfill({ json: { PlayInfoList: { PlayInfo: [{ Definition: 'HD', Encrypt: 1, PlayURL: 'https://a/b.m3u8' }] } } }))
  await page.goto('/bench/downloads')
  await download(page, film, pine)
  await said(page, '此视频已加密，不能下载')
  await expect(row(page, '第一讲')).toContainText('失败')
  await isFinished(page, '上古天真论')
})

test('films that the school has taken away hold up nobody', async ({ page }) => {
  // of one the service knows nothing more, of the other the file is gone
  await page.route('**/video/playInfo*', route => route.request().url().includes('film-1002') ? route.fulfill({ status: 404, json: { Code: 'InvalidVideo.NotFound' } }) : route.continue())
  await page.route('**/sample/media/*.mp4', route => route.fulfill({ status: 404 }))
  await page.clock.install()
  await page.goto('/bench/downloads')
  await download(page, film, { ...film, videoAudioId: 1002, title: '第二讲', url: 'film-1002' }, pine)
  await expect(async () => {
    await page.clock.fastForward(5000)
    await expect(row(page, '上古天真论')).toContainText('完成', { timeout: 1000 })
  }).toPass()
  await expect(row(page, '第一讲')).toContainText('失败')
  await expect(row(page, '第二讲')).toContainText('失败')
})

test('a browser too old to keep files says so before it fetches any', { tag: '@oldest' }, async ({ page, context }) => {
  const [downloader] = await builtFrom(page, 'src/platform/downloader-worker.ts')
  await context.route(downloader, async (route) => {
    const response = await route.fetch()
    await route.fulfill({ response, body: `delete FileSystemFileHandle.prototype.createSyncAccessHandle;${await response.text()}` })
  })
  const fetched: string[] = []
  context.on('request', request => request.url().endsWith('.mp3') && fetched.push(request.url()))
  await page.goto('/bench/downloads')
  await download(page, pine)
  await said(page, '浏览器太旧，不能下载')
  await expect(row(page, '上古天真论')).toContainText('失败')
  expect(fetched).toEqual([])
})

test('a pause and a restart lose nothing of a long recording', async ({ page }) => {
  const piece = 1024 * 1024
  const sound = readFileSync('sample/media/pine-moon.mp3')
  const file = Buffer.concat(Array.from({ length: Math.ceil(3.5 * piece / sound.length) }, () => sound))
  const asked: number[] = []
  let isCut = true
  await page.route('**/long.mp3', async (route) => {
    const [from, to] = (await route.request().allHeaders()).range!.match(/\d+/g)!.map(Number) as [number, number]
    asked.push(from)
    if (isCut && from >= piece)
      return
    const part = file.subarray(from, to + 1)
    await route.fulfill({ status: 206, body: part, headers: { 'Content-Type': 'audio/mpeg', 'ETag': 'one', 'Content-Range': `bytes ${from}-${from + part.length - 1}/${file.length}` } })
  })
  await page.goto('/bench/downloads')
  await download(page, audio(103, '长篇', '/long.mp3'), pine)
  await expect.poll(() => asked.at(-1)).toBeGreaterThanOrEqual(piece)
  const size = asked.at(-1)!
  const there = `${Math.floor(100 * size / file.length)}`
  await expect(row(page, '长篇')).toHaveText(`长篇 正在下载 ${there}`)
  await row(page, '长篇').click()
  await expect(row(page, '长篇')).toHaveText(`长篇 暂停 ${there}`)
  await isFinished(page, '上古天真论')

  await page.reload()
  await expect(row(page, '长篇')).toHaveText(`长篇 暂停 ${there}`)
  isCut = false
  asked.length = 0
  await row(page, '长篇').click()
  await isFinished(page, '长篇')
  expect(asked[0]).toBe(size)
  // the page fetches none of it, for each piece would cost it a frame
  expect(await page.evaluate(() => performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('/long.mp3')))).toEqual([])

  await open(page, '长篇')
  await sounds(page)
  const kept = await page.evaluate(async () => [...new Uint8Array(await (await fetch(window.sound.src)).arrayBuffer())].reduce((sum, byte, index) => (sum + byte * (index % 997)) % 1_000_003, 0))
  expect(kept).toBe(file.reduce((sum, byte, index) => (sum + byte * (index % 997)) % 1_000_003, 0))
})

test('a file that is on its way holds up no other choice', async ({ page }) => {
  await page.route('**/stuck.mp3', () => {})
  await page.goto('/bench/downloads')
  await download(page, audio(103, '长篇', '/stuck.mp3'))
  await expect(row(page, '长篇')).toContainText('正在下载')
  await download(page, { ...audio(103, '同一篇', '/stuck.mp3'), courseId: '5' }, pine)
  await expect(row(page, '同一篇')).toContainText('等待')
  await expect(row(page, '上古天真论')).toContainText('等待')
})

test('what fetches files is asked for again when it has not come', async ({ page }) => {
  await page.goto('/bench/downloads')
  const [downloader] = await builtFrom(page, 'src/platform/downloader-worker.ts')
  const lost = page.waitForEvent('requestfailed')
  await page.route(downloader, route => route.abort(), { times: 1 })
  await download(page, pine)
  await lost
  await isFinished(page, '上古天真论')
})

test('the database is asked for again when it has not come, and when that fails, too, the next download does so', async ({ page, errors }) => {
  await page.goto('/bench/downloads')
  const [database] = await builtFrom(page, 'src/platform/database-worker.ts')
  await page.route(database, route => route.abort(), { times: 4 })
  await download(page, pine)
  await said(page, '下载失败')
  await download(page, bamboo)
  await isFinished(page, '四气调神大论')
  errors.splice(0, Infinity, ...errors.filter(text => !text.startsWith('download not written')))
})

test('a deletion that the app\'s end cuts short is made up for', async ({ page, context }) => {
  await page.goto('/bench/downloads')
  await download(page, pine, bamboo)
  await isFinished(page, '上古天真论', '四气调神大论')
  const other = await context.newPage()
  await other.goto('/sample/faults')
  await other.evaluate(name => void navigator.locks.request(name, () => new Promise(() => {})), `download 0 ${pine.url}`)
  await page.getByRole('button', { name: '删除上古天真论' }).click()
  await said(page, '删除成功')
  await page.reload()
  await isFinished(page, '四气调神大论')
  const countFiles = () => page.evaluate(async () => {
    let count = 0
    for await (const _ of (await navigator.storage.getDirectory() as any).keys())
      count++
    return count
  })
  expect(await countFiles()).toBe(2)
  await other.close()
  await expect.poll(countFiles).toBe(1)
})

test('nobody sees another learner\'s downloads, and each finds their own again', async ({ page, context }) => {
  await page.goto('/bench/downloads')
  await download(page, pine)
  await isFinished(page, '上古天真论')
  const session = await page.evaluate(() => localStorage.getItem('lifeData')!)
  const other = await context.newPage()
  await other.goto('/bench/downloads')
  await isFinished(other, '上古天真论')

  // somebody else signs in, in another tab
  const { userBaseInfo, ...rest } = JSON.parse(session)
  await other.evaluate(text => localStorage.setItem('lifeData', text), JSON.stringify({ ...rest, token: 'other', userBaseInfo: { ...userBaseInfo, userId: 5 } }))
  await other.goto('/bench/downloads')
  await download(other, bamboo)
  await isFinished(other, '四气调神大论')
  await expect(other.getByRole('listitem')).toHaveCount(1)
  await page.goto('/bench/downloads')
  await expect(page.getByRole('listitem')).toHaveText([/四气调神大论/])

  await page.evaluate(text => localStorage.setItem('lifeData', text), session)
  await page.reload()
  await expect(page.getByRole('listitem')).toHaveText([/上古天真论/])
})

for (const [disk, room] of [['a full disk', -Infinity], ['a disk that fills up', 100_000]] as const) {
  test(`${disk} stops the queue with its reason, and what is here already still plays`, async ({ page, errors }) => {
    await page.goto('/bench/downloads')
    await download(page, pine)
    await isFinished(page, '上古天真论')
    const leave = await hold(page, 'getVideoPlaySTS')
    await download(page, film, bamboo)
    await leave.asked
    await expect(row(page, '四气调神大论')).toContainText('等待')
    const browser = await page.context().newCDPSession(page)
    const origin = new URL(page.url()).origin
    const { usage } = await browser.send('Storage.getUsageAndQuota', { origin })
    await browser.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: Math.max(1, usage + room) })
    await leave.release()
    await said(page, '存储空间不足，下载已停止')
    await expect(row(page, '第一讲')).toContainText('失败')
    await expect(row(page, '四气调神大论')).toContainText('等待')
    await open(page, '上古天真论')
    await sounds(page)
    await tapBack(page)

    await browser.send('Storage.overrideQuotaForOrigin', { origin })
    await row(page, '第一讲').click()
    await isFinished(page, '第一讲', '四气调神大论')
    // there may be no room for the list either
    errors.splice(0, Infinity, ...errors.filter(text => !text.startsWith('download not written')))
  })
}

test('what earlier versions have finished moves into the list, and the rest stays where it is', async ({ page, learner: { token } }) => {
  await buyCourses(page, token, [2])
  const old = { courseId: 2, unionId: '', type: 0, status: 1, name: 'lesson.mp3', duration: '01:12' }
  const reply = await page.request.post('/sample/course/api/lectures/getAllAudioList4AppV2', { data: { courseId: 2, token } })
  const [{ audioid, title, aliUrl }] = (await reply.json()).data.courseAudioList
  await page.addInitScript(rows => localStorage.getItem('downDataAll') ?? localStorage.setItem('downDataAll', JSON.stringify(rows)), [
    { ...old, videoAudioId: audioid, title, id: aliUrl },
    { ...old, videoAudioId: audioid, title, id: aliUrl },
    { ...old, courseId: 999, videoAudioId: 5, title: '不知何处', id: '/x.mp3' },
  ])
  await page.goto('/bench/downloads')
  await isFinished(page, title)
  await expect(page.getByRole('listitem')).toHaveCount(1)
  const left = () => page.evaluate(() => JSON.parse(localStorage.getItem('downDataAll')!).map(({ title }: { title: string }) => title))
  await expect.poll(left).toEqual(['不知何处'])
})
