/*
 * Follows a learner through the training camps up to the door of their tasks: the home with its
 * cards and two lists, the introduction with the sign-up, and the detail page with plan, rank and
 * leaders. Replies are set, spoiled or held back before the step that asks for them, and the test
 * then reads dialogs, addresses and the page on top. All tests but the last share a signed-in
 * learner; the last one visits as a guest. Where a new day matters, the leave, the change and the
 * return must come in this order.
 */
import type { Page } from '@playwright/test'
import { aes_encrypt } from '../src/common/cipher'
import { answer, expect, hold, leaveApp, returnToApp, signedIn, spoil, test, watchCalls } from './app'

const home = '/pages/training-camp/index'
const introduction = (id: number) => `/pages/training-camp/propaganda?trainingCampId=${aes_encrypt(id)}`
const detail = (id: number) => `/pages/training-camp/detail?trainingCampId=${aes_encrypt(id)}`

const shown = (page: Page) => page.locator('.layer:not(.covered)')
/**
 * Matches part of a name, so 今天 also finds a button that goes on with +5. `link` below wants the
 * whole name, as the names of camps and tips may contain one another.
 */
const button = (page: Page, name: string) => shown(page).getByRole('button', { name })
const link = (page: Page, name: string) => shown(page).getByRole('link', { name, exact: true })

/** Says yes to what is asked, or reads what is told. */
async function agree(page: Page, question: string, name = '确定') {
  const dialog = page.getByRole('alertdialog', { name: question })
  // Keeps hold of this one dialog. A locator would also match the next dialog with the same text,
  // and the wait below would then never see it go. An element that has been removed counts as
  // hidden, too.
  const answered = await dialog.elementHandle()
  await dialog.getByRole('button', { name, exact: true }).click()
  // the same question may come again at once
  await answered!.waitForElementState('hidden')
}

/**
 * Signs the learner up past the page, as another phone would. The page knows nothing of it until
 * it next asks the server.
 */
async function join(page: Page, id: number, { token }: { token: string }) {
  await page.request.post('/sample/course/api/trainingCamp/tcSignUpWeek', { data: { token, trainingCampId: id } })
}

test.describe('a learner', () => {
  test.use({ storage: signedIn() })

  test('finds a camp, takes part and is led to the tasks of today', async ({ page }) => {
    await page.goto(home)
    // The own list is opened while still empty, so that the check at the end proves it was fetched
    // again after the sign-up.
    await page.getByRole('tab', { name: '我已参与' }).click()
    await expect(page.getByText('您还未参与活动哦')).toBeVisible()
    await page.getByRole('tab', { name: '全部活动' }).click()
    await page.getByRole('tabpanel', { name: '全部活动' }).getByRole('link', { name: '每天一条原文：跟读打卡' }).click()

    await button(page, '立即参加').click()
    // the result waits for nothing else
    const introduced = await hold(page, 'getTCPropaganda')
    await agree(page, '确认参与本次活动？')
    await agree(page, '参与成功，活动开始时记得每天来学习喔～', '我知道了')
    await introduced.release()
    await button(page, '去做任务').click()

    await expect(shown(page).getByText('参与人数：933')).toBeVisible()
    // the plan above which it stands may come first, and has such a button, too
    await shown(page).locator('.own-state').getByRole('button', { name: '未完成' }).click()
    await expect(page).toHaveURL(/training-camp\/task\?.*isArrive=2/)

    // the camp home knows of it, without being pulled down
    for (const address of [/detail/, /propaganda/, /index/]) {
      await page.goBack()
      await expect(page).toHaveURL(address)
    }
    await expect(link(page, '今日任务未完成')).toBeVisible()
    await page.getByRole('tab', { name: '我已参与' }).click()
    await expect(page.getByRole('tabpanel', { name: '我已参与' }).getByText('进行中')).toBeVisible()
  })

  test('finds a camp among theirs that was joined on another phone', async ({ page, learner }) => {
    const [all, own] = ['全部活动', '我已参与'].map(name => page.getByRole('tab', { name }))
    await page.goto(home)
    // Both lists are loaded before the camp is joined, so the one shown at the end can't be the
    // first answer.
    await own!.click()
    await expect(page.getByText('您还未参与活动哦')).toBeVisible()
    await all!.click()
    await join(page, 2, learner)
    await own!.click()
    await expect(page.getByRole('tabpanel', { name: '我已参与' })).toContainText('每天一条原文：跟读打卡')
  })

  test('whose session has ended is asked to sign in once', async ({ page }) => {
    // A reply with code 100 says that the session is over, and the app opens the sign-in page.
    await spoil(page, { getTCHeadInfoList: 100 })
    await page.goto(home)
    await expect(page).toHaveTitle('登录')
    // Going back must end on the home with a hint to sign in, and not be sent to the sign-in page
    // a second time.
    await page.goBack()
    await expect(page.getByText('登录以后，就能参加训练营')).toBeVisible()
  })

  test('who is in other camps is warned, and may stay out', async ({ page, learner }) => {
    // This one sign-up is the 1 in the warning below. The watcher is made afterwards, so it
    // records sign-ups from the page alone.
    await join(page, 2, learner)
    const asked = watchCalls(page, 'tcSignUpWeek')
    await page.goto(introduction(12))
    await button(page, '立即参加').click()
    await agree(page, '确认参与本次活动？')
    await agree(page, '您已经参加了1个训练营，为了保证您的学习效果，请您慎重考虑是否还要参加当前训练营！', '取消')
    await expect(button(page, '立即参加')).toBeVisible()

    // nor is anybody asked who has left
    const count = await hold(page, 'tcSignUpWeekPre')
    await button(page, '立即参加').click()
    await agree(page, '确认参与本次活动？')
    await count.asked
    await button(page, '返回').click()
    await count.release()
    await expect(page.getByRole('alertdialog')).toHaveCount(0)
    // Neither the refused warning nor the abandoned attempt may have sent a sign-up.
    expect(asked).toEqual([])
  })

  test('a sign-up whose reply is lost counts, and one that went nowhere can be tried again', async ({ page }) => {
    const asked = watchCalls(page, 'tcSignUpWeek')
    await page.goto(introduction(2))
    // The first attempt fails, and the camp doesn't list the learner either, so the page has to
    // offer another try.
    await spoil(page, { tcSignUpWeek: 'fail' })
    await button(page, '立即参加').click()
    await agree(page, '确认参与本次活动？')
    await expect(page.getByRole('alertdialog', { name: '参与失败，点击重试' })).toBeVisible()
    await spoil(page, {})
    // Lets the sign-up through to the server and then drops the reply: the learner is in, but the
    // page sees a network error. The pattern doesn't match tcSignUpWeekPre, so the count of camps
    // still works.
    await page.route('**/tcSignUpWeek', async (route) => {
      await route.fetch()
      await route.abort()
    })
    await agree(page, '参与失败，点击重试', '重试')
    await agree(page, '参与成功，活动开始时记得每天来学习喔～', '我知道了')
    await expect(button(page, '去做任务')).toBeVisible()
    // One failed attempt and one with a lost reply. The page must settle the second by looking at
    // the camp, not by signing up a third time.
    expect(asked).toHaveLength(2)
  })

  test('where no answer comes, only the camp itself tells whether the learner is in', async ({ page }) => {
    // A camp that is full takes nobody else, but that doesn't say that this learner is in. The
    // page must not read it as success.
    const full = { activityTheme: '打卡', activityImage: '', buttonStatus: 5, buttonStatusDesc: '名额已满' }
    await page.goto(introduction(2))
    await button(page, '立即参加').click()
    // Dropped before it reaches the server, so after this attempt the learner is not in the camp.
    await page.route('**/tcSignUpWeek', route => route.abort(), { times: 1 })
    await answer(page, 'getTCPropaganda', full, 1)
    await agree(page, '确认参与本次活动？')
    await expect(page.getByRole('alertdialog', { name: '参与失败，点击重试' })).toBeVisible()

    // This time the sign-up arrives and its reply is lost, while the look at the camp fails as
    // well. The page can't know the outcome and has to ask again.
    await page.route('**/tcSignUpWeek', async (route) => {
      await route.fetch()
      await route.abort()
    }, { times: 1 })
    await answer(page, 'getTCPropaganda', full, 1)
    await spoil(page, { getTCPropaganda: 'fail' })
    await agree(page, '参与失败，点击重试', '重试')
    await expect(page.getByRole('alertdialog', { name: '参与失败，点击重试' })).toBeVisible()
    // With the camp readable again, the next try has to end in success, although the learner has
    // been in since the attempt before.
    await spoil(page, {})
    // no warning of the camp that was just joined
    await agree(page, '参与失败，点击重试', '重试')
    await agree(page, '参与成功，活动开始时记得每天来学习喔～', '我知道了')
  })

  test('whoever is refused reads why, and finds the way to the camps they are in', async ({ page }) => {
    // The server's own words become the dialog's text, and this code swaps the usual button for
    // one that leads to the learner's camps.
    await page.route('**/tcSignUpWeek', route => route.fulfill({ json: { code: 630, msg: '您已经在一个训练营里了', data: null } }))
    await page.goto(introduction(2))
    await button(page, '立即参加').click()
    await agree(page, '确认参与本次活动？')
    await agree(page, '您已经在一个训练营里了', '查看我的训练营')
    await expect(page.getByRole('tab', { name: '我已参与' })).toHaveAttribute('aria-selected', 'true')
  })

  test('the cards at the top lead where the learner stands with each camp', async ({ page }) => {
    const card = { trainingCampContentId: 31, type: 1, trainingCampContentName: '', userTaskStatusDesc: '看任务', timePeriod: '一月', userRank: 4, enterNumDesc: '' }
    // Each pair holds the camp's status and the learner's task status; its place gives id and
    // name. So [3, 4], at index 2, becomes camp 3 with the name 第3个营.
    const cards = [[1, 8], [2, 3], [3, 4], [4, 6], [6, 5]].map(([activityStatus, userTaskStatus], index) =>
      ({ ...card, trainingCampId: index + 1, trainingCampName: `第${index + 1}个营`, activityStatus, userTaskStatus }))
    // Camps of status 1, 2 and 6 lead to the detail page and show the rank; 3 and 4 lead to the
    // introduction and show the period. All cards carry the text 看任务, but it may appear only for
    // task status 8, the first one.
    for (const [index, page_, below, tip] of [
      [0, 'detail', '排名 4', '看任务'],
      [1, 'detail', '排名 4', undefined],
      [2, 'propaganda', '一月', undefined],
      [3, 'propaganda', '一月', undefined],
      [4, 'detail', '排名 4', undefined],
    ] as const) {
      await answer(page, 'getTCHeadInfoList', [cards[index]])
      await page.goto(home)
      // count() below takes what is there at once. The card has to be on screen first, or an
      // expected tip could be counted as 0.
      await expect(page.getByText(below)).toBeVisible()
      expect(await link(page, '看任务').count()).toBe(tip ? 1 : 0)
      await link(page, `第${index + 1}个营`).click()
      await expect(page).toHaveURL(new RegExp(`${page_}\\?trainingCampId=${aes_encrypt(index + 1)}`))
    }
  })

  test('a card at the top can be tapped after others have gone', async ({ page }) => {
    const cards = [1, 2, 3, 4].map(trainingCampId => ({ trainingCampId, type: 0, trainingCampName: `第${trainingCampId}个营`, activityStatus: 1 }))
    await answer(page, 'getTCHeadInfoList', cards)
    await page.goto(home)
    // Brings the third card to the middle, so that the third dot, nth(2), is the current one
    // before the list shrinks.
    await link(page, '第3个营').evaluate(card => card.closest('.item')!.scrollIntoView({ inline: 'center' }))
    await expect(page.locator('.dots i').nth(2)).toHaveClass('current')
    await leaveApp(page)
    // Two of four cards are left, and the position at the third no longer exists. The row has to
    // start again at the first, or the remaining cards might lie out of reach.
    await answer(page, 'getTCHeadInfoList', cards.slice(0, 2))
    await returnToApp(page)
    await expect(page.locator('.dots i').first()).toHaveClass('current')
    await link(page, '第1个营').click()
    await expect(page).toHaveURL(/training-camp\/detail/)
  })

  test('without camps at the top, the lists are still there', async ({ page }) => {
    await answer(page, 'getTCHeadInfoList', [])
    // current=1 opens the second tab, the learner's own camps, from the address.
    await page.goto(`${home}?current=1`)
    await expect(page.getByText('您还未参与活动哦')).toBeVisible()
    await page.getByRole('tab', { name: '全部活动' }).click()
    await expect(link(page, '每天一条原文：跟读打卡').or(page.getByText('每天一条原文：跟读打卡'))).toBeVisible()
  })

  test('whoever returns to the app the next day finds that day, even if their rank does not come', async ({ page, learner }) => {
    await join(page, 2, learner)
    // The plan must not wait for the rank: today's button with +5 has to be there while this reply
    // is still held.
    const rank = await hold(page, 'getMyRankInfo')
    await page.goto(detail(2))
    await expect(button(page, '今天')).toContainText('+5')
    await rank.release()
    await expect(button(page, '未完成').first()).toBeVisible()
    await leaveApp(page)
    await spoil(page, { getMyRankInfo: 'fail' })
    // The new record differs in its reward, so +8 proves that the plan was fetched again, even
    // though the rank fails to come.
    await answer(page, 'getPersonalRecord', [{ trainingCmpContentId: 205, isArrive: 2, isLock: 0, isFinish: 0, tongBaoDesc: '+8', dayTime: '' }])
    await returnToApp(page)
    await expect(button(page, '今天')).toContainText('+8')
    await page.reload()
    await expect(button(page, '今天')).toContainText('+8')
  })

  test('the lists, too, know in the morning which camps have begun', async ({ page }) => {
    await page.clock.install()
    await page.goto(home)
    const list = page.getByRole('tabpanel', { name: '全部活动' })
    await expect(list).toContainText('每天一条原文：跟读打卡')
    await leaveApp(page)
    await page.clock.setSystemTime(Date.now() + 24 * 3_600_000)
    const card = { id: 7, type: 0, listCover: '', activityTheme: '昨天还没有的营', activityTime: '', userStatus: 1, userStatusDesc: '', enterNum: 1 }
    // This camp wasn't in the first list, so its name can appear only if the list was loaded again
    // on return.
    await answer(page, 'getTCWeekList', { records: [card] })
    await returnToApp(page)
    await expect(list).toContainText('昨天还没有的营')
  })

  test('nobody is told in the morning that yesterday\'s tasks are those of today', async ({ page, learner }) => {
    await page.clock.install()
    await join(page, 2, learner)
    // Yesterday's rank says finished. It is the text that must not survive into the next day.
    await answer(page, 'getMyRankInfo', { rankStatus: 2, rankStatusDesc: '已完成' }, 1)
    await page.goto(detail(2))
    await expect(button(page, '已完成').first()).toBeVisible()
    await leaveApp(page)
    await page.clock.setSystemTime(Date.now() + 24 * 3_600_000)
    await spoil(page, { getMyRankInfo: 'fail' })
    // Holding back the camp makes the moment between the old day and the new one visible. The old
    // plan has to be gone as soon as the new one is asked for, and not when it arrives.
    const camp = await hold(page, 'getTCInfo')
    await returnToApp(page)
    await camp.asked
    await expect(button(page, '今天')).toBeHidden()
    await camp.release()
    await expect(button(page, '今天')).toBeVisible()
    // The new rank has failed, so nothing is known about today. The page must then leave the state
    // out and not fall back on the old one.
    await expect(shown(page).getByText('已完成')).toBeHidden()
  })

  test('the plan opens what has begun, and says why the rest stays closed', async ({ page, learner }) => {
    await join(page, 12, learner)
    await page.goto(detail(12))
    await button(page, '第3周').click()
    await agree(page, '未到开启任务时间', '我知道了')
    // Week 1 is over and opens with isArrive=1, while week 3 above has not begun.
    await button(page, '第1周').click()
    await expect(page).toHaveURL(/week-task\?.*isArrive=1/)
    await page.goBack()
    // The week is current but locked, which the page explains as having been removed from the
    // camp, not as being too early.
    await answer(page, 'getPersonalRecordWeek', [{ trainingCmpContentId: 1, isArrive: 2, isLock: 1, isFinish: 0, dayTime: '', taskTitle: '' }])
    await page.goto(detail(12))
    await button(page, '本周').first().click()
    await agree(page, '很抱歉，您已被移出训练营，无法查看当前任务！', '我知道了')
  })

  test('the leaders are those of now, and a broken banner harms nothing', async ({ page, learner }) => {
    await join(page, 2, learner)
    // The banner's target is JSON that breaks off in the middle. Tapping it must lead nowhere and
    // leave the page usable for the steps that follow.
    await answer(page, 'getTCLink', { image: '/static/login.png', linkType: 3, params: '{"url":' })
    await answer(page, 'getLeaderboard', ['甲', '乙', '丙'].map(alias => ({ alias })))
    await page.goto(detail(2))
    await expect(page.getByText('丙')).toBeVisible()
    await page.getByAltText('查看活动').click()
    // Set before the rank page is opened, so that going back can show whether the detail page asks
    // for the leaders again. 丙 has to go, and 乙 has to stay.
    await answer(page, 'getLeaderboard', [{ alias: '乙' }])
    await link(page, '查看排名').click()
    await expect(page).toHaveURL(/training-camp\/rank\?.*type=0/)
    await page.goBack()
    await expect(page.getByText('丙')).toBeHidden()
    await expect(page.getByText('乙')).toBeVisible()
  })
})

test('a guest is asked to sign in once, and gets out again', async ({ page }) => {
  // An open page underneath, so that there is somewhere to get out to.
  await page.goto('/pages/listening/listening')
  await page.goto(detail(2))
  await expect(page).toHaveURL(/login\/login$/)
  // Going back has to skip the detail page, which needs a session and would send the guest to the
  // sign-in page again.
  await page.goBack()
  await expect(page).toHaveURL(/listening\/listening$/)
  await page.goto(home)
  await expect(page).toHaveURL(/login\/login$/)
  // The home, by contrast, stays in the history and greets the guest with a hint.
  await page.goBack()
  await expect(page.getByText('登录以后，就能参加训练营')).toBeVisible()
})
