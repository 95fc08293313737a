import type { Page } from '@playwright/test'
import { writeIdentifier } from '../src/common/cipher'
import { answer, doubleTap, expect, hold, said, spoil, test, watchCalls } from './app'

// one page of a list is longer than this window
test.use({ viewport: { width: 390, height: 600 } })

const start = '/pages/find/search/search'
const nothing = '未搜索到结果，换个搜索关键词吧'

const shown = (page: Page) => page.locator('[role=tabpanel]:not([inert])')
const box = (page: Page) => page.getByRole('searchbox')

async function search(page: Page, word: string) {
  await box(page).fill(word)
  await page.getByRole('button', { name: '搜索', exact: true }).click()
}

/** The words that a GET operation is asked for, with their pages. */
function watchWords(page: Page, name: string) {
  const asked: string[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.endsWith(`/${name}`))
      asked.push([searchParams.get('keyword'), searchParams.get('pageNo')].filter(Boolean).join(' '))
  })
  return asked
}

test('a hot word is found on every tab, once on each', async ({ page }) => {
  const [recorded, hot] = [watchCalls(page, 'addRecord'), watchCalls(page, 'getHotSearhList')]
  await page.goto(start)
  await page.getByRole('button', { name: '搜索', exact: true }).click()
  await said(page, '请输入要搜索的关键字')
  await doubleTap(shown(page).getByRole('button', { name: '桂枝汤' }))
  await expect(box(page)).toHaveValue('桂枝汤')
  await expect(shown(page).getByRole('heading', { name: '中医搜搜' })).toBeVisible()
  await expect(shown(page).getByRole('link', { name: '桂枝汤后面' }).locator('mark')).toHaveText('桂枝汤')

  for (const [tab, found] of [['文章', '桂枝汤后面'], ['中医搜搜', '桂枝汤证'], ['文章', '桂枝汤后面']] as const) {
    await page.getByRole('tab', { name: tab }).click()
    await expect(shown(page).getByRole('link', { name: found })).toBeVisible()
  }
  await page.getByRole('button', { name: '搜索', exact: true }).click()
  await page.getByRole('tab', { name: '专题' }).click()
  await expect(shown(page).getByText(nothing)).toBeVisible()
  expect(recorded.map(({ searchKey, type }) => `${searchKey} ${type}`)).toEqual([2, 3, 6, 5].map(type => `桂枝汤 ${type}`))
  expect(hot.map(({ type }) => type)).toEqual([2, 3, 4, 5, 6])
})

test('a passage opens with its source', async ({ page }) => {
  await page.goto(start)
  await search(page, '未病')
  await shown(page).getByRole('link', { name: '渴而穿井' }).click()
  await page.waitForURL('**/pages/find/sou-detail?*')
  expect(Object.fromEntries(new URL(page.url()).searchParams)).toMatchObject({ itemId: writeIdentifier(1), title: '未病', abstract: expect.stringContaining('是故圣人'), isShare: '0' })
  await expect(page.getByRole('heading', { name: '治未病' }).last()).toBeVisible()
  await expect(page.getByText('《素问·四气调神大论》').last()).toBeVisible()
})

test('a word that could not be searched for can be searched for again', async ({ page }) => {
  await spoil(page, { addRecord: 'fail' })
  await page.goto(start)
  await search(page, ' 陈皮 ')
  await said(page, '服务器开小差了请稍后再试')
  await expect(shown(page).getByRole('heading', { name: '热门搜索' })).toBeVisible()
  await spoil(page, {})
  await search(page, '陈皮')
  await expect(shown(page).getByRole('link', { name: '陈皮真的越陈越好吗' })).toBeVisible()

  await spoil(page, { getSouSouList: 'fail' })
  await search(page, '桂枝汤')
  await expect(shown(page).getByRole('button', { name: '再试一次' })).toBeVisible()
  await spoil(page, {})
  await search(page, '桂枝汤')
  await expect(shown(page).getByRole('link', { name: '桂枝汤证' })).toBeVisible()
})

test('a list goes on with the word that it began with, and the last word counts', async ({ page }) => {
  const asked = watchWords(page, 'searchListPage')
  await page.goto(start)
  await page.getByRole('tab', { name: '音频' }).click()
  await search(page, '伤寒论')
  await expect(shown(page).getByRole('link')).toHaveCount(10)
  await box(page).fill('别的')
  await page.locator('main').evaluate(view => view.scrollTo(0, 9999))
  await expect(shown(page).getByRole('link')).not.toHaveCount(10)
  expect(asked).toEqual(['伤寒论 1', '伤寒论 2'])

  const late = await hold(page, 'addRecord')
  await search(page, '素问')
  await late.asked
  await search(page, '汤头')
  await expect(shown(page).getByRole('link', { name: '补益之剂' })).toBeVisible()
  await late.release()
  await expect(shown(page).getByRole('link', { name: '补益之剂' })).toBeVisible()
  await expect(shown(page).getByRole('link')).toHaveCount(10)
  expect(await page.locator('main').evaluate(view => view.scrollTop)).toBe(0)
  expect(asked).not.toContain('素问 1')
})

test.describe('a learner who has searched before', () => {
  test.use({ storage: { findSearchRecords: [['足三里', '陈皮'], ['煎药'], [], [], []] } })

  test('finds their words on each tab, and clears those of one', async ({ page }) => {
    await page.goto(start)
    await shown(page).getByRole('button', { name: '清除历史' }).click()
    await expect(shown(page).getByRole('heading', { name: '历史搜索' })).toBeHidden()
    await page.getByRole('tab', { name: '文章' }).click()
    await shown(page).getByRole('button', { name: '煎药' }).last().click()
    await expect(shown(page).getByRole('link', { name: '回家煎药' })).toBeVisible()
    expect(await page.evaluate(() => JSON.parse(localStorage.findSearchRecords))).toEqual([[], ['煎药'], [], [], []])
  })
})

test.describe('chosen content', () => {
  const item = (businessId: number, conType: number, title: string) => ({ businessId, conType, title, formatCountView: 3, publishTime: '2026/03/05 08:00' })
  const part = (conType: number) => ({ list: Array.from({ length: 30 }, (_, index) => item(index, conType, `桂枝<b>与桂枝 ${index}`)), totalCount: '31' })

  test('is listed with the number of all, page after page', async ({ page }) => {
    const asked = watchWords(page, 'searchMoreListPageNew')
    await page.route('**/searchMoreListPageNew?*', route => route.fulfill({ json: {
      code: 200,
      data: route.request().url().includes('pageNo=1') ? { specialPage: part(4), audioPage: part(5) } : { specialPage: { list: null, totalCount: 31 }, audioPage: { list: [item(99, 5, '最后一段')], totalCount: 31 } },
    } }))
    await page.goto(start)
    await search(page, '桂枝')
    await shown(page).getByRole('link', { name: '精品内容' }).click()
    await expect(page.getByText('“桂枝”在精品内容分类下搜到62个内容')).toBeVisible()
    const all = page.locator('[data-page="pages/find/search/search-all"]')
    const first = all.getByRole('link').first()
    await expect(first).toContainText('桂枝<b>与桂枝 0')
    await expect(first).toContainText('2026-03-05')
    await expect(first.locator('mark')).toHaveCount(1)
    await expect(async () => {
      await all.locator('main').evaluate(view => view.scrollTo(0, 99999))
      await expect(all.getByRole('link', { name: '最后一段' })).toBeVisible({ timeout: 500 })
    }).toPass()
    expect(asked).toEqual(['桂枝 1', '桂枝 2'])

    await all.getByRole('button', { name: '搜索' }).click()
    await expect(shown(page).getByRole('link', { name: '桂枝汤后面' })).toBeVisible()
  })

  test('says when there is none', async ({ page }) => {
    await page.goto('/pages/find/search/search-all?search=没有这个词')
    await said(page, nothing)
    await expect(page.getByText('搜索结果为空')).toBeVisible()
  })
})

test('passages have a search of their own', async ({ page }) => {
  const asked = watchCalls(page, 'getSouSouList')
  await page.goto('/pages/find/search/search-sousou?search=脉')
  await expect(page.getByRole('link')).toHaveCount(3)
  await expect(page.getByText('没有数据了')).toBeVisible()
  await search(page, '没有这个词')
  await expect(page.getByText(nothing)).toBeVisible()
  await answer(page, 'getSouSouList', null)
  await search(page, '心')
  await expect(page.getByText(nothing)).toBeVisible()
  // no server takes an address of any length
  await answer(page, 'getSouSouList', [{ id: 1, title: '心', abstract: '心者，君主之官也。'.repeat(900) }])
  await search(page, '神明')
  expect((await page.getByRole('link').getAttribute('href'))!.length).toBeLessThan(2000)
  expect(asked.map(({ title }) => title)).toEqual(['脉', '没有这个词', '心', '神明'])
  expect(await page.evaluate(() => JSON.parse(localStorage.findSearchRecords)[4])).toEqual(['神明', '心', '没有这个词'])
})
