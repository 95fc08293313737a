import type { Page } from '@playwright/test'
import { writeIdentifier } from '../src/common/cipher'
import { answer, builtFrom, expect, followLink, hold, said, signedIn, spoil, tapBack, test, watchCalls } from './app'

const reader = '/pages/listening/curriculum/curriulum-article'
const album = '/pages/listening/curriculum/curriculum-article-list'
const address = (path: string, query: Record<string, string | number>) => `${path}?${new URLSearchParams(query as Record<string, string>)}`

/** Answers with this article in place of the server's. */
function serve(page: Page, article: object) {
  return answer(page, 'getCourseArticleInfo', { title: '麦冬', content: '<p>正文</p>', collectStatus: 1, ...article })
}

for (const [sender, query, ids] of [
  ['a collection', { articleid: writeIdentifier(11001), courseId: writeIdentifier(11), materialId: writeIdentifier(3) }, ['11001', '11', '3']],
  ['a search', { articleid: 11001, courseId: 11, materialId: 'm-3' }, ['11001', '11', 'm-3']],
  ['a study page', { articleid: writeIdentifier(11001), courseId: 11, materialId: 3, isNvue: 'true' }, [writeIdentifier(11001), '11', '3']],
] as const) {
  test(`the reader understands the identifiers of ${sender}`, async ({ page }) => {
    const calls = watchCalls(page, 'getCourseArticleInfo')
    await page.goto(address(reader, { ...query, conType: 0 }))
    await expect.poll(() => calls).toMatchObject([{ conId: ids[0], courseId: ids[1], materialId: ids[2], conType: '0' }])
  })
}

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  test('has read an article whenever it shows, and completes the task it was opened for once', async ({ page }) => {
    await serve(page, { content: '<p><a href="/pages/my/setup/about">出处</a></p>', albumid: 5 })
    const reports = watchCalls(page, 'playProgress')
    const tasks = watchCalls(page, 'taskEnd4CoursePS')
    await answer(page, 'taskEnd4CoursePS', true)
    const comeBack = async () => {
      await page.getByText('出处').click()
      await expect(page).toHaveURL(/about/)
      await page.goBack()
    }
    await spoil(page, { playProgress: 'fail' })
    const failed = page.waitForEvent('requestfailed')
    await page.goto(address(reader, { articleid: 7, courseId: 1, materialId: 3, conType: 0, trainingCampId: 8, trainingCampContentId: 81, trainingCampTaskId: 82 }))
    await expect.poll(() => reports).toMatchObject([{ conId: '7', albumId: 5, duration: 100, playProcess: 100, dataSource: 1 }])
    await failed
    expect(tasks).toEqual([])

    await spoil(page, {})
    await comeBack()
    await expect.poll(() => tasks).toMatchObject([{ trainingCampId: '8', trainingCampContentId: '81', trainingCampTaskId: '82', conId: '7', materialId: '3', taskEnterTime: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:/) }])
    const taken = await hold(page, 'playProgress')
    await comeBack()
    await taken.release()
    expect(reports).toHaveLength(3)
    expect(tasks).toHaveLength(1)
  })

  test('has not read an article that they have left before it came', async ({ page }) => {
    const reports = watchCalls(page, 'playProgress')
    await page.emulateMedia({ reducedMotion: 'no-preference' })
    const [script] = await builtFrom(page, 'src/pages/listening/curriculum/curriulum-article.vue')
    const code = await hold(page, script.slice(3))
    await page.goto('/')
    await followLink(page, `redade:/${address(reader, { articleid: 1901, courseId: 1, materialId: 108, conType: 8 })}`)
    await code.asked
    await page.addStyleTag({ content: '.layer.leave { animation-duration: 3s }' })
    await tapBack(page)
    await code.release()
    await expect(page.locator('.layer.leave')).toHaveCount(0)
    expect(reports).toEqual([])
  })

  test('leaves an article whose sound is still on its way', async ({ page }) => {
    await page.goto('/')
    await followLink(page, `redade:/${address(reader, { articleid: 1901, courseId: 1, materialId: 108, conType: 8 })}`)
    const sound = await page.locator('audio').elementHandle()
    await tapBack(page)
    await expect(page.locator('audio')).toHaveCount(0)
    await sound!.evaluate(audio => audio.dispatchEvent(new Event('loadedmetadata')))
  })

  test('collects an article and gives it up', async ({ page }) => {
    const calls = watchCalls(page, 'courseCollectV2')
    const records = watchCalls(page, 'contentCollectionRecord')
    await page.goto(address(reader, { articleid: 1901, courseId: 1, materialId: 3, albumId: 1900, conType: 8 }))
    const collect = page.getByRole('button', { name: '收藏' })
    await collect.click()
    await said(page, '收藏成功')
    await page.reload()
    await expect(collect).toHaveAttribute('aria-pressed', 'true')
    await collect.click()
    await said(page, '取消收藏')
    await expect(collect).toHaveAttribute('aria-pressed', 'false')
    expect(calls).toMatchObject([{ status: 0, conId: '1901', albumId: '1900' }, { status: 1 }])
    await expect.poll(() => records).toMatchObject([{ status: 0, albumId: 0, cateId: 3, remark: '' }, { status: 1 }])
  })
})

test('a guest may read, and signs in to collect', async ({ page }) => {
  await page.goto(address(reader, { articleid: 1901, conType: 0 }))
  await page.getByRole('button', { name: '收藏' }).click()
  await expect(page.getByRole('dialog', { name: '登录' })).toBeVisible()
})

test('the private school has no use for collecting', async ({ page }) => {
  await page.goto(address(reader, { articleid: 1901, isSc: 1 }))
  await expect(page.getByText('导读')).toBeVisible()
  await expect(page.getByRole('button', { name: '收藏' })).toHaveCount(0)
  await expect(page.getByRole('button', { name: '字体' })).toBeVisible()
})

test.describe('with large type', () => {
  test.use({ storage: { fontSizeType: 2 } })

  test('an article is set in the size that was chosen, whatever it brings along, and keeps the place', async ({ page }) => {
    const text = '<p><span style="font-size: 9px; line-height: 1">阴虚</span>的人。</p>'.repeat(200)
    await serve(page, { digest: text.slice(0, 200), content: `${text}<p>读到这里</p>${text}` })
    await page.goto(address(reader, { articleid: 1 }))
    const unit = 390 / 750
    const mark = page.getByText('读到这里')
    const sizeOf = (text: string) => page.getByText(text).first().evaluate(element => [getComputedStyle(element).fontSize, getComputedStyle(element).lineHeight].map(Number.parseFloat))
    const expectSize = async (size: number, line: number) => {
      for (const text of ['阴虚', '读到这里'])
        expect((await sizeOf(text)).map(value => Math.round(value / unit))).toEqual([size, line])
    }
    await expectSize(44, 88)

    await mark.evaluate(element => element.scrollIntoView())
    await page.getByRole('button', { name: '字体' }).click()
    await page.getByRole('radio', { name: '小号' }).click()
    await page.getByRole('button', { name: '确认' }).click()
    await expect(page.getByRole('dialog')).toBeHidden()
    await expectSize(32, 66)
    await expect(mark).toBeInViewport()
  })
})

test('an article that does not arrive keeps its place, and comes with another try', async ({ page }) => {
  const reports = watchCalls(page, 'playProgress')
  await spoil(page, { getCourseArticleInfo: 500 })
  await page.goto(address(reader, { articleid: 11001, title: '划掉的“阴虚”' }))
  await expect(page.getByRole('heading', { name: '划掉的“阴虚”', exact: true })).toBeVisible()
  const again = page.getByRole('button', { name: '再试一次' })
  await expect(again).toBeVisible()
  expect(reports).toEqual([])
  await spoil(page, {})
  await again.click()
  await expect(page.getByText('作者：宋立新')).toBeVisible()
})

test('music to an article is silent once the page is covered', async ({ page }) => {
  await page.goto(address(reader, { articleid: 1901 }))
  const music = page.getByRole('region', { name: '音频' })
  await music.getByRole('button', { name: '播放' }).click()
  await expect(music).toContainText('00:01')
  await page.getByRole('button', { name: '收藏' }).click()
  await page.getByRole('button', { name: '马上登录' }).click()
  await page.goBack()
  await expect(music.getByRole('button', { name: '播放' })).toBeVisible()
})

test.describe('who has the course', () => {
  test.use({ storage: signedIn(), courses: [1] })

  for (const [name, isLearn, sent] of [
    ['bought', 0, { materialId: '108', courseId: '1' }],
    ['free', 1, { conId: '4', courseId: '1', conType: '8' }],
  ] as const) {
    test(`a ${name} album opens its articles`, async ({ page }) => {
      const calls = watchCalls(page, isLearn ? 'freeMaterialInfo' : 'getUserCourseInfo')
      const views = watchCalls(page, 'albumContentViewAdd')
      await page.goto(address(album, { title: '课外读物', materialId: writeIdentifier(108), courseId: 1, articleid: 4, conType: 8, isLearn }))
      await page.getByText('桂枝汤后面，还跟着一碗热粥').click()
      await expect(page.getByText('作者：周文海')).toBeVisible()
      expect(Object.fromEntries(new URL(page.url()).searchParams)).toMatchObject({ articleid: writeIdentifier(1901), courseId: writeIdentifier(1), materialId: writeIdentifier(108), conType: '8', allowcomments: '1', isLearn: String(isLearn) })
      expect(calls).toMatchObject([sent])
      await expect.poll(() => views).toMatchObject([{ conId: 1901, conType: 0, materialId: '108' }])
    })
  }
})

const articles = ['甲', '乙', '丙'].map((title, index) => ({ articleid: index, title, photo: `data:,${title}` }))
for (const [what, reply, titles, picture] of [
  ['a picture of its own', { titlePhoto: 'data:,册', courseArticle: articles[0], courseArticles: articles.slice(1) }, '甲乙丙', '册'],
  ['a single article in front', { titlePhoto: '', courseArticle: articles[2], courseArticles: articles.slice(0, 2) }, '丙甲乙', '丙'],
  ['only a list', { titlePhoto: null, courseArticles: articles }, '甲乙丙', '甲'],
] as const) {
  test(`an album with ${what}`, async ({ page }) => {
    await answer(page, 'getUserCourseInfo', reply)
    await page.goto(address(album, { title: '合辑', courseId: 1 }))
    await expect(page.getByRole('listitem')).toHaveText([...titles])
    await expect(page.getByRole('main').locator('img')).toHaveAttribute('src', `data:,${picture}`)
  })
}

test.describe('in the largest text', () => {
  test.use({ storage: { fontSizeType: 2 } })

  test('titles stay larger than what they stand above', async ({ page }) => {
    await serve(page, { digest: '<p>摘要</p>', content: '<h1>小标题</h1><p>正文</p>' })
    await page.goto(address(reader, { articleid: 7, courseId: 1, materialId: 3, conType: 0 }))
    const sizeOf = (text: string) => page.getByText(text, { exact: true }).evaluate(element => Number.parseFloat(getComputedStyle(element).fontSize))
    expect(await sizeOf('导读')).toBeGreaterThan(await sizeOf('摘要'))
    expect(await sizeOf('麦冬')).toBeGreaterThan(await sizeOf('小标题'))
    expect(await sizeOf('小标题')).toBeGreaterThan(await sizeOf('正文'))
  })
})
