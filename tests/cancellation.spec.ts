/*
 * Takes a learner through closing an account: the question about what would be lost, the code sent
 * to the phone, the application, and the pending state until it is taken back. An account with
 * paid rights passes one more page, which lists them, before the application goes out. `toCode`
 * covers the first step and leaves the test on the page for the code. Much of the checking lies in
 * the watched calls: how many were sent, with which number and for which learner. Lost, failed and
 * late replies show that the page trusts the server's state and not its own guess.
 */
import type { Page } from '@playwright/test'
import { answer, arrived, expect, followLink, hold, loseReply, said, signedIn, signIn, spoil, test, watchCalls } from './app'

const question = (page: Page) => page.getByRole('alertdialog')
const code = (page: Page) => page.getByLabel('短信验证码')
const next = (page: Page) => page.getByRole('button', { name: '下一步' })
const agree = (page: Page) => page.getByRole('button', { name: '同意注销' })
const pending = (page: Page) => page.getByRole('heading', { name: '正在注销中' })

/**
 * Starts on the first page and ends on the one for the code. Going on in the dialog is also what
 * has the code sent; the other button sends nothing.
 */
async function toCode(page: Page) {
  await agree(page).click()
  await question(page).getByRole('button', { name: '继续注销' }).click()
}

// The profile's number differs from the one the server gives for the account, so a call shows
// which of the two was used.
test.use({ storage: signedIn({ phone: '13912345678' }) })

test('a learner who has paid for nothing applies with a code, and takes it back', async ({ page }) => {
  // The watchers come back in the order of the names, so the two lists have to stay in step.
  const [codes, applications, revocations, states, accounts] = ['login/code', 'logoutApplication', 'cancelLogout', 'getLogoutStatus', 'logoutPreInfo'].map(name => watchCalls(page, name))
  await page.goto('/pages/my/setup/cancellation')
  await agree(page).click()
  await question(page).getByRole('button', { name: '我再想想' }).click()
  expect(codes).toEqual([])
  await toCode(page)
  await expect(page.getByText('短信验证码已发送至138****000')).toBeVisible()
  // While the seconds are still counting, a tap must bring a notice and no second code, which the
  // one entry expected below confirms.
  await page.getByRole('button', { name: /^重新获取\(\d+S\)$/ }).click()
  await said(page, '倒计时结束后再发送')
  expect(codes).toMatchObject([{ phone: '13800000000', codeType: 2 }])

  // Without the dash these are five digits, one too few to go on.
  await code(page).fill('1111-1')
  await expect(next(page)).toBeDisabled()
  // Blanks are dropped and the rest is cut after six digits, so 111 111 9 becomes 111111.
  await code(page).fill('111 111 9')
  await expect(code(page)).toHaveValue('111111')
  await next(page).click()
  await said(page, '验证码不正确，请重新输入')
  // A refused code stays in the field, so that it can be corrected.
  await expect(code(page)).toHaveValue('111111')
  await code(page).fill('246810')
  await next(page).click()
  await expect(pending(page)).toBeVisible()
  expect(applications).toMatchObject([{ phone: '13800000000' }])
  // The pending state follows from the accepted application. The status has been asked for just
  // once, when the page was first opened.
  expect(states).toHaveLength(1)

  // From here on the pending state comes from the server, not from what the page remembered.
  await page.reload()
  await page.getByRole('button', { name: '撤销申请' }).click()
  await question(page).getByRole('button', { name: '确认撤销' }).click()
  await said(page, '注销申请已撤销')
  await expect(agree(page)).toBeVisible()
  // This call carries the profile's number: a page that opens as pending doesn't read the account
  // and so has no other.
  expect(revocations).toMatchObject([{ phone: '13912345678' }])
  // Read once on the first visit and once after the application was taken back; the reload in
  // between found it pending and did without.
  expect(accounts).toHaveLength(2)
})

// null counts as not filed, just like false. For a filed application the account isn't read at
// all, since there is no question to ask.
for (const [isFiled, shown] of [[false, '同意注销'], [null, '同意注销'], [true, '撤销申请']] as const) {
  test(`an account of which the server says ${isFiled} offers "${shown}"`, async ({ page }) => {
    const accounts = watchCalls(page, 'logoutPreInfo')
    await answer(page, 'getLogoutStatus', isFiled)
    await page.goto('/pages/my/setup/cancellation')
    await expect(page.getByRole('button', { name: /同意注销|撤销申请/ })).toHaveText(shown)
    await expect.poll(() => accounts.length).toBe(isFiled ? 0 : 1)
  })
}

test('an application that does not get through is not shown as pending', async ({ page }) => {
  const checks = watchCalls(page, 'getUserRightsInfo')
  await page.goto('/pages/my/setup/cancellation')
  await toCode(page)
  await spoil(page, { logoutApplication: 500 })
  await code(page).fill('246810')
  await next(page).click()
  await expect(question(page)).toContainText('提交失败')
  // Closing the notice must leave the learner on the page for the code and not show an application
  // that the server has refused.
  await question(page).getByRole('button', { name: '关闭' }).click()
  await expect(next(page)).toBeVisible()
  await spoil(page, {})
  // the code was accepted before, and is not sent again
  await next(page).click()
  await expect(pending(page)).toBeVisible()
  // The rights are looked up once for two presses, so the second press repeats the application
  // alone.
  expect(checks).toHaveLength(1)
})

test('an application whose reply is lost is shown as pending, and no longer once it is taken back so', async ({ page }) => {
  // No rights at all must be treated like an account that has paid for nothing: there is no list,
  // and the application goes out directly.
  await answer(page, 'getUserRightsInfo', null)
  await page.goto('/pages/my/setup/cancellation')
  await toCode(page)
  // The application has arrived but the page sees an error, so it has to ask for the status before
  // it speaks of a failure.
  await loseReply(page, 'logoutApplication')
  await code(page).fill('246810')
  await next(page).click()
  await expect(pending(page)).toBeVisible()
  await expect(question(page)).toBeHidden()

  const takeBack = async () => {
    await page.getByRole('button', { name: '撤销申请' }).click()
    await question(page).getByRole('button', { name: '确认撤销' }).click()
  }
  // Here the server still has the application, so the page must report the failure and keep the
  // button for another try.
  await spoil(page, { cancelLogout: 'fail' })
  await takeBack()
  await said(page, '服务器开小差了请稍后再试')
  await spoil(page, {})
  // Now the withdrawal arrives and its reply is lost. The page has to find out that nothing is
  // pending any more.
  await loseReply(page, 'cancelLogout')
  await takeBack()
  await expect(agree(page)).toBeVisible()
})

test('what was paid for is listed whole, and given up with or without a second try', async ({ page, context }) => {
  const applications = watchCalls(page, 'logoutApplication')
  // Holds characters that have a meaning in addresses, such as &, =, %, ? and #. If the name were
  // passed on unescaped, it would arrive cut off or changed; the exact match below would notice.
  const courseName = '寒 & 热 = 100%？#1+2'
  const rights = { isRedadeVip: 1, vipLevel: 4, isVuRiviVip: 0, secretList: ['久咳验方'], userCourseList: [{ courseName, courseImg: '', isFinish: 0 }, { courseName: '本草入门', courseImg: '', isFinish: 1 }] }
  await answer(page, 'getUserRightsInfo', rights)
  await page.goto('/pages/my/setup/cancellation')
  await toCode(page)
  await code(page).fill('246810')
  await next(page).click()
  await expect(page.getByText(courseName, { exact: true })).toBeVisible()
  // One of the two courses has isFinish 0, so the mark for unfinished ones has to appear once.
  await expect(page.getByText('未学完')).toHaveCount(1)
  await expect(page.getByText('久咳验方')).toBeVisible()
  await expect(page.getByAltText('青穹会员V4')).toBeVisible()

  await context.setOffline(true)
  await page.getByRole('button', { name: '确认放弃并提交注销申请' }).click()
  await expect(question(page)).toContainText('提交失败')
  // Without a network the failure is shown and no application is recorded, so the count of 1 below
  // belongs to the second try.
  expect(applications).toEqual([])
  await context.setOffline(false)
  await spoil(page, { logoutApplication: 'fail' })
  const again = question(page).getByRole('button', { name: '点击重试' }).last()
  // Listens before the click, as the failure may come at once. Only after it may the server be
  // restored, or this try could succeed.
  const failed = page.waitForEvent('requestfailed')
  await again.click()
  await failed
  expect(applications).toHaveLength(1)
  await spoil(page, {})
  await again.click()
  await expect(pending(page)).toBeVisible()
})

test('members of the 秘典 zone keep no list of what they unlocked', async ({ page }) => {
  // The list of single items is sent here too, but membership covers them, so the badge has to
  // stand in its place.
  await answer(page, 'getUserRightsInfo', { isVuRiviVip: 1, secretList: ['久咳验方'] })
  await page.goto('/pages/my/setup/cancellation')
  await toCode(page)
  await code(page).fill('246810')
  await next(page).click()
  await expect(page.getByAltText('秘典会员')).toBeVisible()
  await expect(page.getByText('久咳验方')).toBeHidden()
})

for (const [step, query] of [['code', 'phone=13700000000'], ['detail', 'phone=13700000000&data={"isRedadeVip":1}']] as const) {
  test(`a link to the step "${step}" begins at the first one, and sends nothing`, async ({ page }) => {
    const sent = ['login/code', 'logoutApplication'].map(name => watchCalls(page, name))
    // The number and the rights in the address are made up by whoever wrote the link. They must
    // not be used; these steps open properly only from the one before.
    await page.goto(`/pages/my/setup/cancellation-${step}?${query}`)
    await page.waitForURL('**/pages/my/setup/cancellation')
    await expect(agree(page)).toBeVisible()
    // The same address once more, this time opened inside the running app.
    await followLink(page, `redade://pages/my/setup/cancellation-${step}?${query}`)
    // The first step is already on screen, so waiting for its address at once would pass before
    // the link had any effect. The step from the link has to be seen first.
    await page.waitForURL(/cancellation-/)
    await page.waitForURL('**/pages/my/setup/cancellation')
    // Joins both lists, so neither a code nor an application may have gone out in either way of
    // opening.
    expect(sent.flat()).toEqual([])
  })
}

test('a reload on the way leads back to the first step, and no address holds the phone number', async ({ page }) => {
  const codes = watchCalls(page, 'login/code')
  // accounts from abroad have numbers of other forms
  await answer(page, 'logoutPreInfo', { phone: '+85291234567' })
  await page.goto('/pages/my/setup/cancellation')
  await toCode(page)
  // Three characters at each end stay readable around four stars, whatever the form: +85291234567
  // becomes +85****567.
  await expect(page.getByText('+85****567')).toBeVisible()
  expect(new URL(page.url()).search).toBe('')
  // The number isn't in the address, so after a reload the second step has nothing to work with
  // and leads back. The single entry in `codes` shows that this sends no other code.
  await page.reload()
  await expect(agree(page)).toBeVisible()
  expect(codes).toMatchObject([{ phone: '+85291234567' }])
})

test('the question names what would be lost', async ({ page }) => {
  const end = '注销后，您在青穹中医留下的数据将被清空。'
  // Counts of 0 leave their line out, and with nothing to lose the closing sentence stands alone.
  // Otherwise an opening line and the dots frame the losses. Unread books are mentioned without
  // their number.
  for (const [account, lines] of [
    [{ collectCount: 0, studyTime: 0, unFinishReadCount: 0 }, [end]],
    [{ collectCount: 3, studyTime: 0, unFinishReadCount: 1 }, ['我们发现您的账号', '收藏了3个内容；', '书架中还有未读完的电子书；', '···', end]],
    [{ collectCount: 0, studyTime: 5, unFinishReadCount: 0 }, ['我们发现您的账号', '今年学习了5小时；', '···', end]],
  ] as const) {
    await answer(page, 'logoutPreInfo', account)
    // The question is built from this reply. Awaiting it before the button is pressed keeps the
    // question from opening without the figures.
    const known = page.waitForResponse('**/logoutPreInfo')
    await page.goto('/pages/my/setup/cancellation')
    await known
    await agree(page).click()
    // Zero-width spaces in the text are taken out first; without that, lines that look the same
    // would not compare as equal.
    expect((await question(page).locator('p').textContent())!.replaceAll('\u200B', '').trim().split('\n')).toEqual(lines)
  }
})

test('after signing in again the server is asked, and nothing shows as pending', async ({ page }) => {
  await spoil(page, { getLogoutStatus: 100 })
  await page.goto('/pages/my/setup/cancellation')
  await expect(page).toHaveTitle('登录')
  await spoil(page, {})
  // The first reply carried code 100. Asking for 200 makes sure that the status was read anew
  // under the session just begun.
  const asked = page.waitForResponse(async reply => reply.url().endsWith('/getLogoutStatus') && (await reply.json()).code === 200)
  await signIn(page)
  await asked
  await expect(agree(page)).toBeVisible()
  await expect(pending(page)).toBeHidden()
})

test('who signs in on the way cancels their own account', async ({ page }) => {
  const codes = watchCalls(page, 'login/code')
  await spoil(page, { code: 100 })
  await page.goto('/pages/my/setup/cancellation')
  await toCode(page)
  await expect(page).toHaveTitle('登录')
  await spoil(page, {})
  // Set up before signing in, since the account may be read at once. Going on before it is known
  // could send the code to the wrong number.
  const known = page.waitForResponse('**/logoutPreInfo')
  const phone = await signIn(page)
  await known
  await toCode(page)
  // The latest call must carry the number of whoever has just signed in, not that of the learner
  // who opened the page.
  await expect.poll(() => codes.at(-1).phone).toBe(phone)
})

test('whoever signs in while another learner\'s application fails is not asked to send it again', async ({ page, learner }) => {
  const applications = watchCalls(page, 'logoutApplication')
  await page.goto('/pages/my/setup/cancellation')
  await toCode(page)
  await code(page).fill('246810')
  await spoil(page, { logoutApplication: 700 })
  const application = await hold(page, 'logoutApplication')
  await next(page).click()
  // The request has to have left under the first learner's session before the other one signs in.
  await application.asked
  await followLink(page, '/pages/login/login')
  await signIn(page)
  await expect(agree(page)).toBeVisible()
  // After the failure the page asks for the status once more. Waiting for that reply gives a
  // question the time to appear before its absence is checked.
  const looked = page.waitForResponse('**/getLogoutStatus')
  await application.release()
  await arrived(looked)
  await expect(question(page)).toBeHidden()
  // One application with the first learner's token: nothing was sent again in the name of the
  // second.
  expect(applications).toMatchObject([{ token: learner.token }])
})

test.describe('when the account cannot be read', () => {
  test('the profile knows the phone number', async ({ page }) => {
    await spoil(page, { logoutPreInfo: 'fail' })
    await page.goto('/pages/my/setup/cancellation')
    await toCode(page)
    // The profile's 13912345678 steps in for the account that could not be read.
    await expect(page.getByText('139****678')).toBeVisible()
  })

  test.describe('and the profile has none', () => {
    test.use({ storage: signedIn({ phone: '' }) })

    test('it ends there', async ({ page }) => {
      const codes = watchCalls(page, 'login/code')
      await spoil(page, { logoutPreInfo: 'fail' })
      await page.goto('/pages/my/setup/cancellation')
      await toCode(page)
      // Without a number from either source no code can be sent, so the learner is told whom to
      // ask and stays on the first page.
      await said(page, '没有找到能接收验证码的手机号，请联系在线客服')
      await expect(agree(page)).toBeVisible()
      expect(codes).toEqual([])
    })
  })
})
