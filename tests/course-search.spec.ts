import type { Page } from '@playwright/test'
import { writeIdentifier } from '../src/common/cipher'
import { answer, expect, hold, said, signedIn, spoil, tapBack, test } from './app'

const nothing = '未搜索到结果，换个搜索关键词吧'
const queryOf = (page: Page) => Object.fromEntries(new URL(page.url()).searchParams)

/** What one search is asked for, as it goes out. */
function watchSearch(page: Page, name: string) {
  const queries: Record<string, string>[] = []
  page.on('request', (request) => {
    const { pathname, searchParams } = new URL(request.url())
    if (pathname.endsWith(`/${name}`))
      queries.push(Object.fromEntries(searchParams))
  })
  return queries
}

async function search(page: Page, keyword: string) {
  await page.getByRole('searchbox').fill(keyword)
  await page.getByRole('button', { name: '搜索' }).click()
}

const content = { id: 12, title: '桂枝的故事', s_type: 0, business_id: 34, course_id: 1 }
const pageOf = (count: number, more = {}) => ({ list: Array.from({ length: count }, (_, index) => ({ ...content, title: `桂枝${index + 1}`, ...more })) })

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  test('searches one course, which asks for nothing before', async ({ page }) => {
    const asked = watchSearch(page, 'searchCourseContentListByCourseIdPage')
    await page.goto('/pages/search/search-course-content?courseId=1&type=1')
    await expect(page.getByRole('searchbox')).toBeFocused()
    await search(page, '桂枝')
    const found = page.getByRole('link', { name: /桂枝/ })
    await expect(found.first()).toBeVisible()
    expect(asked).toMatchObject([{ keyword: '桂枝', pageNo: '1', pageSize: '20', courseId: '1' }])
    await search(page, '没有的词')
    await said(page, nothing)
    await expect(found).toHaveCount(0)
  })

  test('scrolls on in what was found, whatever stands in the box by then', async ({ page }) => {
    await answer(page, 'searchCourseContentListByCourseIdPage*', pageOf(20))
    const asked = watchSearch(page, 'searchCourseContentListByCourseIdPage')
    await page.goto('/pages/search/search-course-content?courseId=1&type=1')
    await search(page, '桂枝')
    await expect(page.getByRole('link', { name: '桂枝1', exact: true }).first()).toBeVisible()
    await page.getByRole('searchbox').fill('黄芪')
    await page.getByRole('link').last().scrollIntoViewIfNeeded()
    await expect.poll(() => asked.slice(0, 2).map(({ keyword, pageNo }) => [keyword, pageNo])).toEqual([['桂枝', '1'], ['桂枝', '2']])
  })

  test('hears nothing of an earlier word that is answered late', async ({ page }) => {
    await page.goto('/pages/search/search-course-content?courseId=1&type=1')
    const late = await hold(page, 'searchCourseContentListByCourseIdPage')
    await search(page, '没有的词')
    await late.asked
    await search(page, '桂枝')
    const found = page.getByRole('link', { name: /桂枝/ })
    await expect(found.first()).toBeVisible()
    await late.release()
    await expect(found.first()).toBeVisible()
    await expect(page.getByText(nothing)).toBeHidden()
  })

  test('goes from all results to those in courses, opens one, and begins anew', async ({ page }) => {
    await answer(page, 'searchCourseContentListByFieldPage*', { list: [{ ...content, is_hidden: 1 }, { ...content, title: '另一篇', s_type: 8 }], totalCount: 2 })
    await page.goto('/pages/search/search')
    await search(page, '桂枝')
    await page.getByRole('link', { name: /^课程内容/ }).click()
    await page.waitForURL('**/search-course-content?*')
    const top = page.locator('.layer:not(.covered, .leave)')
    await top.getByRole('link', { name: '另一篇' }).click()
    await page.waitForURL('**/curriculum-article-list?*')
    expect(queryOf(page)).toEqual({ courseId: '1', materialId: '12', title: '另一篇', isLearn: '0' })
    await tapBack(page)
    // what is free is tried, whatever it is
    await top.getByRole('link', { name: /^桂枝的故事\s*免费$/ }).click()
    await page.waitForURL('**/account-balance/curriculum?*')
    expect(queryOf(page)).toMatchObject({ courseId: '1', isAudition: 'true', videoId: '34' })
    await tapBack(page)
    await top.getByRole('button', { name: '搜索' }).click()
    await page.waitForURL('**/search/search')
    await expect(page.getByRole('tab')).toHaveCount(0)
    await expect(page.getByRole('searchbox')).toHaveValue('桂枝')
  })
})

test('a guest signs in for what stands in a course', async ({ page }) => {
  await page.goto('/pages/search/search-course-content?search=桂枝')
  await page.getByRole('link', { name: /桂枝/ }).first().click()
  await expect(page.getByRole('button', { name: '马上登录' })).toBeVisible()
})

test('courses and their contents stand one below the other, each with a way to all of them', async ({ page }) => {
  const course = { courseid: 1, title: '伤寒论十二讲', descr: '从桂枝汤开始', speaker: '周文海' }
  await answer(page, 'searchCourseListByField*', [course])
  await answer(page, 'searchCourseContentListByFieldPage*', { list: [{ ...content, s_type: 5, course_name: '本草入门', publish_time: '2026-01-02' }, content] })
  await page.goto('/pages/search/search-type?search=桂枝')
  await expect(page.getByText('音频来源 本草入门2026-01-02')).toBeVisible()

  const opens = async (name: RegExp, path: string, query: Record<string, string>) => {
    await page.getByRole('link', { name }).first().click()
    await page.waitForURL(`**/${path}?*`)
    expect(queryOf(page)).toMatchObject(query)
  }
  const links = [
    [/^伤寒论十二讲/, 'curriculum', { courseId: writeIdentifier(1), isFooterShow: 'true' }],
    [/^课程内容$/, 'search-course-content', { search: '桂枝' }],
    [/^课程$/, 'search-course', { search: '桂枝' }],
  ] as const
  for (const [name, path, query] of links) {
    await opens(name, path, query)
    await tapBack(page)
    await page.waitForURL('**/search-type?*')
  }
  // the course goes on where the learner left it
  await opens(/^桂枝的故事/, 'curriulum-detail-video', { courseId: '1', materialId: '12', isPlay: '0' })
})

test('nothing was found only where there is neither a course nor something in one', async ({ page }) => {
  await answer(page, 'searchCourseContentListByFieldPage*', { list: null })
  await answer(page, 'searchCourseListByField*', [{ courseid: 1, title: '伤寒论十二讲' }], 1)
  await page.goto('/pages/search/search-type?search=伤寒')
  await expect(page.getByRole('link', { name: '伤寒论十二讲' })).toBeVisible()
  await expect(page.getByText(nothing)).toBeHidden()
  await search(page, '没有的词')
  await said(page, nothing)
  await expect(page.getByRole('link')).toHaveCount(0)

  await page.unroute('**/searchCourseContentListByFieldPage*')
  await spoil(page, { searchCourseContentListByFieldPage: 'fail' })
  await search(page, '桂枝')
  await expect(page.getByRole('button', { name: '再试一次' })).toBeVisible()
  await spoil(page, {})
  await page.getByRole('button', { name: '再试一次' }).click()
  await expect(page.getByRole('link', { name: /桂枝/ }).first()).toBeVisible()
})
