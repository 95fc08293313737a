import { writeIdentifier } from '../src/common/cipher'
import { answer, expect, hold, signedIn, test, watchCalls } from './app'

test('a shared home finds its doctor; guests read it and sign in for more', async ({ page }) => {
  const rows = watchCalls(page, 'getDoctorExperienceAcademic')
  await page.goto('/pages/famous-doctor/index?key=doctor-1')
  await expect(page.getByRole('heading', { name: '许叔微' })).toBeVisible()
  await expect.poll(() => rows.map(({ type, id }) => [type, id])).toEqual([[1, 1]])
  for (const control of [page.getByRole('link', { name: /^普通感冒/ }), page.getByRole('button', { name: '分享' }), page.getByRole('link', { name: /^伤寒论/ })]) {
    await control.click()
    await page.getByRole('button', { name: '随便看看' }).click()
  }
})

test('a late tab does not fill the one that is shown', async ({ page }) => {
  await page.goto('/pages/famous-doctor/index?id=1')
  await expect(page.getByRole('link', { name: /^普通感冒/ })).toBeVisible()
  const late = await hold(page, 'getDoctorExperienceAcademic')
  await page.getByRole('tab', { name: '要点' }).click()
  await late.asked
  await page.getByRole('tab', { name: '医案' }).click()
  await expect(page.getByRole('link', { name: '城破之后的桂枝汤' })).toBeVisible()
  await late.release()
  await expect(page.getByRole('link', { name: '城破之后的桂枝汤' })).toBeVisible()
})

test.describe('who is no member', () => {
  test.use({ storage: signedIn({ isSecretVip: 0 }) })

  test('is told how to become one', async ({ page }) => {
    await page.goto('/pages/famous-doctor/index?id=1')
    await page.getByRole('link', { name: /^普通感冒/ }).click()
    await expect(page.getByText('加入年卡会员即可查看')).toBeVisible()
    await page.getByRole('button', { name: '立即加入' }).click()
    await page.waitForURL('**/pages/annual-pass/index')
  })

  test('has a year card after all, though a link has led past the home tab', async ({ page }) => {
    await answer(page, 'getUserYearCardRole', { expirationDate: '2099-01-01' })
    await page.goto('/pages/famous-doctor/doctor-experience-academic?experiencePoint=3001&diseaseId=5001&pointType=1&type=1')
    await expect(page.getByRole('article')).toHaveCount(2)
    await expect(page.getByRole('button', { name: /^加入年卡会员/ })).toBeHidden()
  })

  test('sees the first of many doctors\' findings, and how many there are', async ({ page }) => {
    const pages = watchCalls(page, 'getSearchDoctorExperienceAcademicPage')
    await page.goto('/pages/famous-doctor/doctor-experience-academic?experiencePoint=3001&diseaseId=5001&pointType=1&type=1')
    await expect(page.getByRole('article')).toHaveCount(1)
    await expect(page.getByText('还有1个相关内容')).toBeVisible()
    await page.getByRole('button', { name: '文献' }).click()
    await expect(page.getByText('加入年卡会员即可查看')).toBeVisible()
    expect(pages).toHaveLength(1)
    // filters that nobody chose are not sent
    expect(pages[0]).toEqual({ pageNo: 1, pageSize: 20, firstView: '', experiencePoint: '3001', diseaseId: '5001', pointType: '1', token: expect.any(String), deviceType: 1 })
  })
})

test.describe('a member', () => {
  test.use({ storage: signedIn({ isSecretVip: 1 }) })
  test.beforeEach(({ page }) => answer(page, 'getMyUser', { alias: '小荷', isSecretVip: 1 }))

  test('goes from a disease to the references, the cases and the articles behind them', async ({ page }) => {
    const views = watchCalls(page, 'addDoctorCaseViewCount')
    await page.goto('/pages/famous-doctor/index?id=1')
    await page.getByRole('link', { name: /^普通感冒/ }).click()
    const first = page.getByRole('article').filter({ has: page.getByRole('heading', { name: /^桂枝汤/ }) })
    const second = page.getByRole('article').filter({ has: page.getByRole('heading', { name: /^麻黄汤/ }) })
    await first.getByRole('button', { name: '文献' }).click()
    await expect(first.getByText('《伤寒九十论》')).toBeVisible()
    await second.getByRole('button', { name: '文献' }).click()
    await expect(first.getByText('《伤寒九十论》')).toBeHidden()

    await page.getByRole('tab', { name: '中药' }).click()
    await expect(page.getByRole('heading', { name: /^附子/ })).toBeVisible()
    await expect(first).toBeHidden()
    await page.getByRole('tab', { name: '方剂' }).click()
    await first.getByRole('button', { name: '医案' }).click()
    await expect(page.getByText('出处：《伤寒九十论》')).toBeVisible()
    await expect.poll(() => views.map(({ caseId }) => caseId)).toEqual([101])
    await page.getByText('延伸阅读').getByText('《城破第三天，园子里的芍药》').click()
    await page.waitForURL('**/pages/find/article?*')
    expect(new URL(page.url()).searchParams.get('articleid')).toBe(writeIdentifier(3))
  })

  test('comes by a link, sees the references of one item at a time, and goes on to the doctor', async ({ page }) => {
    const item = { experienceId: 1, recommend: 1, academicExperience: null }
    await answer(page, 'getDoctorExperienceAcademicPage', { records: [null, { ...item, experienceAcademicId: 1, references: '《伤寒论》' }, { ...item, experienceAcademicId: 2 }] })
    await page.goto('/pages/famous-doctor/detail?id=1&type=2&pointType=1')
    await page.getByRole('button', { name: '文献' }).first().click()
    await expect(page.getByText('《伤寒论》')).toBeVisible()
    await page.getByRole('button', { name: '文献' }).last().click()
    await page.getByRole('button', { name: '我知道了' }).click()
    await expect(page.getByText('《伤寒论》')).toBeHidden()
    await page.getByRole('button', { name: /^许叔微/ }).click()
    await page.waitForURL('**/famous-doctor/index?id=1')
  })

  test('reads all that many doctors found, one case open at a time', async ({ page }) => {
    await answer(page, 'getSearchDoctorExperienceDetail', { pointName: '桂枝汤', pointType: 1, experiencePoint: 3001, diseaseId: 5001, diseaseName: '普通感冒', isSecretVip: 1 })
    await page.goto('/pages/famous-doctor/doctor-experience-academic?experiencePoint=3001&diseaseId=5001&pointType=1&type=0')
    await expect(page.getByRole('article')).toHaveCount(2)
    await expect(page.getByRole('button', { name: /^加入年卡会员/ })).toBeHidden()
    await expect(page.getByRole('link', { name: '桂枝汤', exact: true })).toHaveAttribute('href', /^\/pages\/knowledge\/prescription\?/)

    const cases = ['一', '二', '三'].map((name, index) => ({ id: index + 1, caseTitle: `病案${name}`, caseContent: `<p>经过${name}</p>` }))
    await answer(page, 'getDoctorMedicineCaseDetaiList', { doctorName: '许叔微', experienceId: 1, listMedicineCase: cases })
    const views = watchCalls(page, 'addDoctorCaseViewCount')
    await page.goto('/pages/famous-doctor/medical-records?id=1&experienceAcademicId=101')
    await page.getByRole('button', { name: '查看全部' }).nth(1).click()
    await expect(page.getByText('经过二')).toBeVisible()
    await page.getByRole('button', { name: '查看全部' }).nth(1).click()
    await expect(page.getByText('经过三')).toBeVisible()
    await expect(page.getByText('经过二')).toBeHidden()
    await page.getByRole('button', { name: '收起全部' }).click()
    await expect(page.getByText('经过三')).toBeHidden()
    expect(views.map(({ caseId }) => caseId)).toEqual([2, 3])
  })

  test('comes back from a case to the finding it belongs to', async ({ page }) => {
    await answer(page, 'getSearchDoctorExperienceDetail', { pointName: '桂枝汤', pointType: 1, experiencePoint: 3001, diseaseId: 5001, diseaseName: '普通感冒', isSecretVip: 1 })
    const findings = Array.from({ length: 50 }, (_, index) => ({ experienceId: 1, experienceAcademicId: index, doctorName: `医生${index}`, academicExperience: '<p>用桂枝汤</p>', caseNum: 1 }))
    const asked = watchCalls(page, 'getSearchDoctorExperienceAcademicPage')
    await page.route('**/getSearchDoctorExperienceAcademicPage', async (route) => {
      const { pageNo, pageSize } = route.request().postDataJSON()
      // the learner leaves again before the list has come back from the first time
      if (asked.length === 4)
        await expect.poll(() => asked).toHaveLength(5)
      await route.fulfill({ json: { code: 200, data: { records: findings.slice((pageNo - 1) * pageSize, pageNo * pageSize), total: 50, pages: Math.ceil(50 / pageSize) } } })
    })
    await page.goto('/pages/famous-doctor/doctor-experience-academic?experiencePoint=3001&diseaseId=5001&pointType=1&type=0')
    const found = page.getByRole('article')
    for (const shown of [20, 40, 50]) {
      await expect(found).toHaveCount(shown)
      await found.last().scrollIntoViewIfNeeded()
    }
    const toCases = found.filter({ hasText: '医生45' }).getByRole('button', { name: '医案' })
    for (const calls of [4, 5]) {
      await toCases.click()
      await page.waitForURL('**/medical-records?*')
      await page.goBack()
      await expect.poll(() => asked).toHaveLength(calls)
    }
    await expect(toCases).toBeInViewport()
    await expect(found).toHaveCount(50)
  })
})
