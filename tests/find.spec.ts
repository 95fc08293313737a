import type { Page } from '@playwright/test'
import { answer, expect, hold, signedIn, spoil, test, watchCalls } from './app'
import { followSound, isSilent, press, sounds } from './sound'

// one page of a list is longer than this window
test.use({ viewport: { width: 390, height: 600 } })

const feed = '/pages/find/find'
const articles = '/pages/find/article-list'

const shown = (page: Page) => page.locator('[role=tabpanel]:not([inert])')
const kept = (page: Page, key: string) => page.evaluate(key => JSON.parse(localStorage.getItem(key) ?? 'null'), key)

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  test('comes to the feed from the home tab, which tells what they look at there', async ({ page, learner }) => {
    const [visits, choices, albums, topics] = ['popularityRecord', 'cateRecord', 'getAudioUnionList', 'getSpecialList'].map(name => watchCalls(page, name)) as [any[], any[], any[], any[]]
    await page.goto('/')
    await page.getByRole('link', { name: '今天读一篇还是听一段' }).first().dispatchEvent('click')
    await page.waitForURL(`**${feed}`)
    await expect(shown(page).getByRole('link', { name: '别什么都怪“湿气”' })).toContainText('作者:宋立新')
    await expect(shown(page).getByRole('button', { name: '分类' })).toHaveCount(0)
    expect(visits).toEqual([])
    // the lists beside it load by themselves
    await expect(page.locator('[role=tabpanel][aria-label=音频]').getByText('清晨读《素问》')).toBeAttached()
    albums.length = 0

    await page.getByRole('tab', { name: '音频' }).click()
    await shown(page).getByRole('button', { name: '分类' }).click()
    await page.getByRole('radio', { name: '歌诀' }).click()
    await expect(shown(page).getByRole('link', { name: '清晨读《素问》' })).toBeHidden()
    await expect(shown(page).getByRole('link', { name: '《汤头歌诀》二十类' })).toBeVisible()
    await shown(page).getByRole('button', { name: '分类' }).click()
    await page.getByRole('radio', { name: '全部' }).click()
    await expect(shown(page).getByRole('link', { name: '清晨读《素问》' })).toBeVisible()
    expect(albums.filter(({ pageNo }) => pageNo === 1)).toMatchObject([{ pageSize: 10, cateId: 2 }, { cateId: '' }])

    await page.getByRole('tab', { name: '专题' }).click()
    await shown(page).getByRole('button', { name: '分类' }).click()
    await page.getByRole('radio', { name: '声音' }).click()
    await expect(shown(page).getByRole('link')).toHaveCount(1)
    expect(topics.at(-1)).toMatchObject({ cateId: 2 })
    await expect.poll(() => choices).toMatchObject([{ type: 2, cateId: 2, cateName: '歌诀', dataSource: 1 }, { type: 2, cateId: -1, cateName: '全部' }, { type: 3, cateId: 2, cateName: '声音' }])
    await expect.poll(() => visits).toMatchObject([{ type: 0, moduleType: 2, startTime: expect.any(String), userId: learner.userId }, { type: 0, moduleType: 3, oldPopularityId: expect.any(Number) }])
  })

  test('goes back to what sounds, or ends it', async ({ page }) => {
    await followSound(page)
    await page.goto(feed)
    await shown(page).getByRole('link', { name: '平人气象论' }).click()
    await sounds(page)
    await page.goBack()
    await page.getByRole('link', { name: '正在播' }).click()
    await sounds(page)
    await press(page, '下一个')
    await page.goBack()
    await page.getByRole('button', { name: '停止播放' }).click()
    await isSilent(page)
    await expect(page.getByRole('link', { name: '正在播' })).toBeHidden()
  })
})

test('how far a list is looked through is told once the learner stops, and only while its record is open', async ({ page }) => {
  const visits = watchCalls(page, 'popularityRecord')
  const scroll = (top: number) => page.locator('main').evaluate((view, top) => new Promise((resolve) => {
    view.addEventListener('scroll', resolve, { once: true })
    view.scrollTo(0, top)
  }), top)
  await page.clock.install()
  await page.goto(feed)
  await expect(shown(page).getByRole('link')).toHaveCount(10)
  await scroll(100)
  await page.clock.runFor(600)
  expect(visits).toEqual([])

  await page.getByRole('tab', { name: '文章' }).click()
  await expect.poll(() => kept(page, 'popularityRecordId')).toBeTruthy()
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 1000))
  for (const top of [150, 300]) {
    await scroll(top)
    await page.clock.runFor(400)
  }
  expect(visits).toHaveLength(1)
  await page.clock.runFor(200)
  await expect.poll(() => visits).toHaveLength(2)
  expect(visits[1]).toEqual({ oldPopularityId: await kept(page, 'popularityRecordId'), listBrowseLength: await page.evaluate(() => screen.height) + 300, dataSource: 1, deviceType: 1 })
})

test('each list keeps its place while others are looked at', async ({ page }) => {
  await page.goto(feed)
  const view = page.locator('main')
  const place = () => view.evaluate(view => view.scrollTop)
  await expect(shown(page).getByRole('link')).toHaveCount(10)
  await view.evaluate(view => view.scrollTo(0, 200))
  await page.getByRole('tab', { name: '文章' }).click()
  await expect.poll(place).toBe(0)
  await page.getByRole('tab', { name: '推荐' }).click()
  await expect.poll(place).toBe(200)
})

test.describe('what was opened', () => {
  test.use({ storage: { findIndex: { audioList: [], specialList: null, articleList: ['24'] } } })

  test('is marked in every list that holds it', async ({ page }) => {
    await page.goto(feed)
    await expect(shown(page).getByRole('link', { name: '别什么都怪“湿气”' })).toHaveClass(/read/)
    const album = () => shown(page).getByRole('link', { name: '清晨读《素问》' })
    await expect(album()).not.toHaveClass(/read/)
    await album().click()
    await page.waitForURL('**/pages/find/audio-album-detail?*')
    await page.goBack()
    await page.getByRole('tab', { name: '音频' }).click()
    await expect(album()).toHaveClass(/read/)
    expect(await kept(page, 'findIndex')).toEqual({ audioList: [1], specialList: [], articleList: ['24'], sousouList: [] })
  })
})

test('a list that fails is tried again, keeps what it has, and opens nothing that has no page', async ({ page }) => {
  await spoil(page, { getRecommendList: 'fail', getSpecialCateList: 'fail' })
  await answer(page, 'getSpecialList', null)
  await page.goto(feed)
  const again = shown(page).getByRole('button', { name: '再试一次' })
  await expect(again).toBeVisible()
  await answer(page, 'getRecommendList', { records: [{ type: 9, businessId: 1, title: '一门课' }, null] })
  await again.click()
  await shown(page).getByText('一门课').click()
  await expect(page).toHaveURL(feed)

  await spoil(page, {})
  await page.getByRole('tab', { name: '专题' }).click()
  await shown(page).getByRole('button', { name: '分类' }).click()
  await expect(page.getByRole('radio', { name: '图文' })).toBeVisible()
  await expect(again).toBeHidden()
})

test('a list that the network leaves in the middle says so, and goes on when it is back', async ({ page, context }) => {
  await page.goto(feed)
  await expect(shown(page).getByRole('link')).toHaveCount(10)
  await context.setOffline(true)
  await page.locator('main').evaluate(view => view.scrollTo(0, 9999))
  await expect(shown(page).getByText('网络异常请检查网络设置')).toBeVisible()
  await context.setOffline(false)
  await expect(shown(page).getByRole('link')).not.toHaveCount(10)
})

test('all articles are listed by category, and are marked as on the home tab', async ({ page }) => {
  const lists = watchCalls(page, 'getArticleList')
  const name = '别什么都怪“湿气”'
  await page.goto('/')
  await page.getByRole('button', { name: '更多' }).click()
  await page.waitForURL(`**${articles}`)
  const list = page.locator('[data-page="pages/find/article-list"]')
  const view = list.locator('main')
  await expect(list.getByRole('link')).toHaveCount(10)
  await view.evaluate(view => view.scrollTo(0, 9999))
  await expect(list.getByRole('link')).not.toHaveCount(10)

  await list.getByRole('button', { name: '全部分类' }).click()
  await expect(list.getByRole('button', { name: '全部', exact: true })).toHaveAttribute('aria-pressed', 'true')
  await list.getByRole('button', { name: '家常' }).click()
  await expect(list.getByRole('button', { name: '家常' })).toBeHidden()
  const article = list.getByRole('link', { name })
  await expect(article).toBeInViewport()
  expect(await view.evaluate(view => view.scrollTop)).toBe(0)
  expect(lists).toMatchObject([{ pageNo: 1, pageSize: 10, cateId: '' }, { pageNo: 2, cateId: '' }, { pageNo: 1, cateId: expect.any(Number) }])

  await article.click()
  await page.waitForURL('**/pages/find/article?*')
  await page.goBack()
  await expect(article).toHaveClass(/read/)
  await page.goBack()
  await expect(page.locator('[data-page="pages/listening/listening"]').getByRole('link', { name })).toHaveClass(/read/)
})

test('the articles need no categories, and a late page does not fill another one', async ({ page }) => {
  await spoil(page, { getArticleCateList: 'fail' })
  await page.goto(articles)
  await expect(page.getByRole('link')).toHaveCount(10)
  await expect(page.getByRole('tab')).toHaveCount(0)

  await spoil(page, {})
  await page.reload()
  await expect(page.getByRole('link')).toHaveCount(10)
  const late = await hold(page, 'getArticleList')
  await page.getByRole('tab', { name: '家常' }).click()
  await late.asked
  await page.getByRole('tab', { name: '孩子' }).click()
  await expect(page.getByRole('link', { name: '孩子咳嗽' })).toBeVisible()
  await late.release()
  await expect(page.getByRole('link', { name: '别什么都怪' })).toBeHidden()
})
