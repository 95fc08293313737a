import { time3 } from '../src/common/time'
import { answer, expect, signedIn, spoil, test, watchCalls } from './app'

const experience = '/pages/teacher/experience'

test('a guest sees what there is, and signs in for more', async ({ page }) => {
  await page.goto(experience)
  await expect(page.getByRole('definition')).toHaveText(['3位', '12篇', '8例'])
  await expect(page.getByRole('link')).toHaveCount(4)
  await page.getByRole('link', { name: '普通感冒' }).click()
  await page.getByRole('button', { name: '随便看看' }).click()
  await expect(page).toHaveURL(experience)
})

test('each disease shows who wrote of it and what is new, and a full page has a next one', async ({ page }) => {
  const asked = watchCalls(page, 'getDoctorExperienceDiseaseList')
  const face = '/static/motx.png'
  const diseases = [{ headPortrait: [face, face, face].join(), updateAcademicNum: 1 }, { headPortrait: '', updateAcademicNum: 0 }, ...Array.from({ length: 18 }, () => ({}))]
  await answer(page, 'getDoctorExperienceDiseaseList', { records: diseases.map((disease, index) => ({ ...disease, diseaseId: index, diseaseName: `病${index}`, experienceNum: 3 })) }, 1)
  await page.goto(experience)
  const [first, second] = [page.getByRole('link').nth(0), page.getByRole('link').nth(1)]
  await expect(first.getByText('七日更新')).toBeVisible()
  await expect(second).toHaveText('病13位名医')
  // the first face lies on top
  const top = await first.locator('.member-avatar').evaluateAll(faces => faces.slice(1).map((face, index) => {
    const { left, top, height } = face.getBoundingClientRect()
    return document.elementFromPoint(left + 4, top + height / 2)?.closest('.member-avatar') === faces[index]
  }))
  expect(top).toEqual([true, true])
  await page.getByRole('link').last().scrollIntoViewIfNeeded()
  await expect.poll(() => asked.map(({ pageNo, pageSize }) => [pageNo, pageSize])).toEqual([[1, 20], [2, 20]])
})

test('what does not come is asked for again', async ({ page }) => {
  await spoil(page, { getDoctorExperienceDiseaseListForHead: 'fail', getDoctorExperienceDiseaseList: 500 })
  await page.goto(experience)
  await expect(page.getByText('名医经验没有加载出来')).toBeVisible()
  await spoil(page, { getDoctorExperienceDiseaseList: 500 })
  await page.getByRole('button', { name: '再试一次' }).click()
  await expect(page.getByRole('definition')).toHaveCount(3)
  await expect(page.getByRole('button', { name: '再试一次' })).toBeVisible()
  await spoil(page, {})
  await page.getByRole('button', { name: '再试一次' }).click()
  await expect(page.getByRole('link')).toHaveCount(4)
})

test.describe('a learner without the flag of a member', () => {
  test.use({ storage: signedIn({ isSecretVip: 0 }) })

  test('is told how to become one, and can let it be', async ({ page }) => {
    await page.goto(experience)
    await page.getByRole('link', { name: '普通感冒' }).click()
    const prompt = page.getByRole('alertdialog')
    await expect(prompt).toContainText('加入年卡会员即可查看')
    await page.mouse.click(20, 100)
    await expect(prompt).toBeHidden()
    await page.getByRole('link', { name: '普通感冒' }).click()
    const counted = page.waitForRequest('**/getVuRiviPriceV2')
    await page.getByRole('button', { name: '立即加入' }).click()
    await page.waitForURL('**/pages/annual-pass/index')
    await counted
  })

  test('opens a disease with a year card, through its last day', async ({ page }) => {
    await answer(page, 'getUserYearCardRole', { expirationDate: time3().split(' ')[0] })
    const card = page.waitForResponse('**/getUserYearCardRole')
    await page.goto(experience)
    await card
    await page.getByRole('link', { name: '普通感冒' }).click()
    await page.waitForURL('**/search-famous-doctor?*')
    expect(Object.fromEntries(new URL(page.url()).searchParams)).toEqual({ title: '普通感冒', type: '0', diseaseId: '5001' })
  })
})
