import type { Page } from '@playwright/test'
import { writeIdentifier } from '../src/common/cipher'
import { answer, expect, hold, signedIn, signIn, spoil, test, watchCalls } from './app'

const page = '/pages/search/search-famous-doctor'
const types = [[1, '方剂'], [2, '中药'], [4, '治法']].map(([pointType, name]) => ({ pointType, pointTypeName: name, pointTypeAlias: name }))
const row = { ids: 7, pointName: '桂枝汤', pointType: 1, diseaseId: 5001, experiencePoint: 3001, minData: 0, maxData: 0, recommendCount: 2, unRecommendCount: 0, isVuRiviVip: 0 }
const rowsOf = (...rows: object[]) => ({ records: rows.map((more, index) => ({ ...row, ids: index, ...more })), total: rows.length, pages: 1 })

const join = (page: Page) => page.getByText('加入年卡会员即可查看')
const queryOf = (page: Page) => Object.fromEntries(new URL(page.url()).searchParams)

test.describe('who is no member', () => {
  test.use({ storage: signedIn({ isSecretVip: 0 }) })

  test('reads the first row of each type, and is told how to become one at the others', async ({ page: app }) => {
    const views = watchCalls(app, 'doctorSearchViewCount')
    await app.goto(`${page}?title=普通感冒&type=0&diseaseId=5001`)
    await app.getByRole('link', { name: '麻黄汤' }).click()
    await expect(join(app)).toBeVisible()
    await app.keyboard.press('Escape')
    expect(views).toEqual([])
    await app.getByRole('tab', { name: '中药' }).click()
    await app.getByRole('link', { name: '附子' }).click()
    await app.waitForURL('**/doctor-experience-academic?*')
    expect(queryOf(app)).toMatchObject({ diseaseId: '5001', pointType: '2', type: '0', tagId: '', syndromes: '' })
    await expect.poll(() => views).toHaveLength(1)
  })

  test('has nothing to try where a formula leads to diseases', async ({ page: app }) => {
    await app.goto(`${page}?title=桂枝汤`)
    await expect(app.getByText('2位名医治疗以下疾病提到过')).toBeVisible()
    await app.getByRole('link', { name: '普通感冒' }).first().click()
    await expect(join(app)).toBeVisible()
  })
})

test('a guest is asked to sign in before anything else, and then sees what a member sees', async ({ page: app }) => {
  await answer(app, 'selectPointListByType', rowsOf({}, { isVuRiviVip: 1 }))
  await app.goto(`${page}?title=普通感冒&type=0`)
  await app.getByRole('link', { name: '桂枝汤' }).last().click()
  const asked = watchCalls(app, 'selectPointListByType')
  await app.getByRole('button', { name: '马上登录' }).click()
  await signIn(app)
  await app.waitForURL('**/search-famous-doctor?*')
  await expect.poll(() => asked.map(({ pageNo, token }) => [pageNo, Boolean(token)])).toEqual([[1, true]])
  await app.getByRole('link', { name: '桂枝汤' }).last().click()
  await app.waitForURL('**/doctor-experience-academic?*')
})

test('a row says how often something helps or is used, and one at a time explains that', async ({ page: app }) => {
  const rates = [[20, 80, 1], [0, 60, 4], [50, 50, 2], [0, 0, 1]]
  await answer(app, 'selectPointListByType', rowsOf(...rates.map(([minData, maxData, pointType]) => ({ minData, maxData, pointType })), { recommendCount: 0, unRecommendCount: 3 }, { recommendCount: 0 }))
  await app.goto(`${page}?title=普通感冒&type=0`)
  const buttons = app.getByRole('button', { name: /率/ })
  await expect(buttons).toHaveText(['有效率 20%-80%', '有效率 60%', '使用率 50%'])
  await expect(app.getByText(/^(名医|不)推荐/)).toHaveText([...Array.from<string>({ length: 4 }).fill('名医推荐2'), '不推荐3', '不推荐'])
  // a finger on the middle of a name opens the row
  await app.getByRole('link', { name: '桂枝汤' }).first().click({ trial: true })
  const note = app.getByText('此百分比仅包含有数据的学术经验内容')
  await buttons.nth(0).click()
  await buttons.nth(2).click()
  await expect(note).toHaveCount(1)
  await expect(buttons.nth(2)).toHaveAttribute('aria-expanded', 'true')
  // nothing cuts it off
  expect(await note.evaluate((note) => {
    const { left, top, width } = note.getBoundingClientRect()
    return [4, width / 2, width - 4].map(x => note.contains(document.elementFromPoint(left + x, top + 4)))
  })).toEqual([true, true, true])
  await buttons.nth(2).click()
  await expect(note).toBeHidden()
  await expect(app).toHaveURL(/search-famous-doctor/)
})

test('one group narrows the doctors down at a time, and another tab forgets it', async ({ page: app }) => {
  await answer(app, 'getDoctorSearchHead', { doctorCount: 9, pointTypeList: types })
  await answer(app, 'selectDoctorSearchFilterList', { doctorDesignationList: [{ id: 3, title: '国医大师' }, { id: 4, title: '名中医' }], yearList: [{ id: '1-2', name: '近代' }], areaList: ['江苏'], syndromesList: ['太阳中风', '太阳伤寒'] })
  const lists = watchCalls(app, 'selectPointListByType')
  const filters = watchCalls(app, 'selectDoctorSearchFilterList')
  await app.goto(`${page}?title=普通感冒&type=0&pointType=2`)
  await expect(app.getByRole('tab', { selected: true })).toHaveText('中药')

  const open = () => app.getByRole('button', { name: '筛选' }).click()
  const choose = (name: string) => app.getByRole('dialog').getByRole('button', { name, exact: true }).click()
  const chosen = app.getByRole('dialog').locator('[aria-pressed=true]')
  await open()
  await expect(app.getByRole('dialog').getByRole('heading')).toHaveText(['筛选', '称号', '年代', '地区', '细分人群', '证型'])
  await choose('国医大师')
  await choose('名中医')
  await choose('名中医')
  await expect(chosen).toHaveText(['名中医'])
  await choose('太阳中风')
  await choose('太阳伤寒')
  await expect(chosen).toHaveText(['太阳中风', '太阳伤寒'])
  await choose('完成')
  await expect.poll(() => lists.at(-1)).toMatchObject({ pageNo: 1, pageSize: 20, pointType: '2', tagId: '', area: '', diseaseSubtype: '', syndromes: '太阳中风,太阳伤寒' })

  // what is not completed counts for nothing
  await open()
  await choose('江苏')
  await app.keyboard.press('Escape')
  await open()
  await expect(chosen).toHaveText(['太阳中风', '太阳伤寒'])
  await app.keyboard.press('Escape')
  await app.getByRole('tab', { name: '治法' }).click()
  await expect.poll(() => lists.slice(2)).toMatchObject([{ pointType: 4, syndromes: '' }])
  expect(filters.map(({ pointType }) => pointType)).toEqual(['2', 4])
  await open()
  await expect(chosen).toHaveCount(0)
})

test('a link to a type without a tab shows its rows, and every tab still opens', async ({ page: app }) => {
  await answer(app, 'getDoctorSearchHead', { doctorCount: 9, pointTypeList: types })
  const lists = watchCalls(app, 'selectPointListByType')
  await app.goto(`${page}?title=普通感冒&type=0&pointType=6`)
  await expect(app.getByText('暂无数据')).toBeVisible()
  await expect(app.getByRole('tab', { selected: true })).toHaveCount(0)
  await app.getByRole('tab', { name: '方剂' }).click()
  await expect(app.getByRole('tab', { selected: true })).toHaveText('方剂')
  await expect.poll(() => lists.map(({ pointType }) => pointType)).toEqual(['6', 1])
})

test('a disease leads to its entry; one without doctors lists nothing; a head that fails can be asked for again', async ({ page: app }) => {
  await spoil(app, { getDoctorSearchHead: 'fail' })
  await app.goto(`${page}?title=普通感冒&type=0&diseaseId=5001`)
  await expect(app.getByText('名医经验没有加载出来')).toBeVisible()
  await spoil(app, {})
  await app.getByRole('button', { name: '再试一次' }).click()
  await app.getByRole('link', { name: /汇萃2位名医的证治经验/ }).click()
  await app.waitForURL('**/pages/knowledge/disease?*')
  expect(queryOf(app).id).toBe(writeIdentifier(5001))

  const lists = watchCalls(app, 'selectPointListByType4Point')
  await app.goto(`${page}?title=没有的词&type=1`)
  await expect(app.getByText('共计0个内容')).toBeVisible()
  await app.goto(`${page}?title=没有的词&type=0`)
  await expect(app.getByText('共计0个内容')).toBeVisible()
  await app.getByRole('button', { name: '筛选' }).click()
  await app.getByRole('button', { name: '完成' }).click()
  await expect(app.getByRole('dialog')).toBeHidden()
  expect(lists).toEqual([])
})

test.describe('among all results', () => {
  test.use({ storage: signedIn({ isSecretVip: 0 }) })

  const doctors = (app: Page) => app.getByRole('region', { name: '名医经验' })

  async function search(app: Page, keyword: string) {
    await app.goto('/pages/search/search')
    await app.getByRole('searchbox').fill(keyword)
    await app.getByRole('searchbox').press('Enter')
  }

  test('a disease shows what doctors do by type; a formula to try, and the rest for members', async ({ page: app }) => {
    await answer(app, 'getDoctorSearchHead', { doctorCount: 2, diseaseId: 5001, doctorHeadPortrait: '/static/motx.png', pointTypeList: [...types, { pointType: 5, pointTypeName: '治则', pointTypeAlias: '治则' }] })
    await answer(app, 'selectPointListByType', rowsOf({}, { pointName: '麻黄汤', diseaseName: '感冒' }))
    const lists = watchCalls(app, 'selectPointListByType')
    await search(app, '感冒')
    await expect(doctors(app).getByText('汇萃2位名医的证治经验')).toBeVisible()
    await expect(doctors(app).getByRole('tab')).toHaveText(['方剂', '中药', '治法'])
    await expect(doctors(app).getByText('试读')).toHaveCount(1)
    await doctors(app).getByRole('link', { name: '麻黄汤' }).click()
    await expect(join(app)).toBeVisible()
    await app.keyboard.press('Escape')
    await doctors(app).getByRole('link', { name: '共计2个内容' }).click()
    await expect(join(app)).toBeVisible()
    await app.keyboard.press('Escape')

    // a late tab doesn't fill the one that is shown
    const late = await hold(app, 'selectPointListByType')
    await doctors(app).getByRole('tab', { name: '中药' }).click()
    await late.asked
    await doctors(app).getByRole('tab', { name: '治法' }).click()
    await expect(doctors(app).getByText('试读')).toBeHidden()
    await expect(doctors(app).getByRole('link', { name: '麻黄汤' })).toBeVisible()
    expect(lists.map(({ pageNo, pageSize, pointType }) => [pageNo, pageSize, pointType])).toEqual([[1, 4, 1], [1, 4, 2], [1, 4, 4]])
    await late.release()
    await doctors(app).getByRole('tab', { name: '方剂' }).click()
    await doctors(app).getByRole('link', { name: '桂枝汤' }).click()
    await app.waitForURL('**/doctor-experience-academic?*')
  })

  test('a word that is no disease shows where doctors use it, also when it has principles of treatment alone', async ({ page: app }) => {
    await answer(app, 'getDoctorSearchHead', { doctorCount: 5, pointTypeList: [{ pointType: 5, pointTypeName: '治则', pointTypeAlias: '治则' }, { pointType: 7, pointTypeName: '病位', pointTypeAlias: '病位' }] })
    await answer(app, 'selectPointListByType4Point', rowsOf({ diseaseName: '普通感冒', originalSource: '《伤寒论》', isVuRiviVip: 1 }))
    await search(app, '桂枝')
    await expect(doctors(app).getByText(/位名医治疗以下疾病提到过/)).toBeVisible()
    await expect(doctors(app).getByRole('heading', { name: /桂枝\s*《伤寒论》/ })).toBeVisible()
    await doctors(app).getByRole('link', { name: '共计1个内容' }).click()
    await app.waitForURL('**/search-famous-doctor?*')
    expect(queryOf(app)).toEqual({ title: '桂枝', type: '1', pointType: '1' })
  })
})
