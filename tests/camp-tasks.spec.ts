/*
 * Runs the day and week task pages of a training camp in a browser and checks what gets ticked
 * off, what is reported to the server and what happens when the date changes. Before each test the
 * learner, signed in through the stored state, is signed up for camps 2 and 12. A test then opens
 * an address from `day` or `week`, shapes the server's replies and acts through `press`, `hear`,
 * `takeTest` and `goBack`. Pages stack up, so those helpers look at the topmost one. A call
 * watcher records from its creation on, so it must be made before the step it observes.
 */
import type { Page } from '@playwright/test'
import { writeIdentifier } from '../src/common/cipher'
import { answer, arrived, expect, hold, leaveApp, returnToApp, signedIn, spoil, tapBeside, test, watchCalls } from './app'
import { followSound, moveTo, sounds } from './sound'

test.use({ storage: signedIn() })

// `day` opens camp 2 and `week` camp 12, so both need a sign-up. It goes straight to the server
// with the learner's token and is in place before a test opens its first page.
test.beforeEach(async ({ page, learner: { token } }) => {
  for (const trainingCampId of [2, 12])
    await page.request.post('/sample/course/api/trainingCamp/tcSignUpWeek', { data: { token, trainingCampId } })
})

/**
 * Both ids are enciphered first and percent-encoded second, so that each reaches the page as one
 * query value. With isArrive 2 the page is headed as today's; day(201, 1) is headed 第一天任务 instead.
 */
const day = (id: number, isArrive = 2) => `/pages/training-camp/task?trainingCampId=${encodeURIComponent(writeIdentifier(2))}&trainingCampContentId=${encodeURIComponent(writeIdentifier(id))}&isArrive=${isArrive}`
/**
 * Unlike the day page, this one gets its ids as plain numbers: week(1202) ends in
 * trainingCampContentId=1202&isArrive=2.
 */
const week = (id: number, isArrive = 2) => `/pages/training-camp/week-task?trainingCampId=12&trainingCampContentId=${id}&isArrive=${isArrive}`

/** The page on top; those below stay as they were left. */
const top = (page: Page) => page.locator('.layer:not(.covered)')
/**
 * Looked up anew at each use, so a section held in a variable still matches after the list has
 * been redrawn. Part of the lesson's name is enough to find it.
 */
const section = (page: Page, name: string) => top(page).locator('.task-section', { hasText: name })
const press = (page: Page, name: string, button: string) => section(page, name).getByRole('button', { name: button }).click()
const goBack = (page: Page) => top(page).getByRole('button', { name: '返回' }).click()

/** Hears the lesson that has just opened to its end. */
async function hear(page: Page) {
  // The length is read from the sound itself, so the lesson has to be playing first. A lesson of
  // 60 seconds is moved to 59.5 and then runs out by itself, which is what makes the app report
  // its end.
  await sounds(page)
  await moveTo(page, await page.evaluate(() => window.sound.duration - 0.5))
}

async function takeTest(page: Page) {
  const site = page.frameLocator('iframe')
  // all() below doesn't wait: it takes the questions that are there at that moment. Without this
  // line it could find none, and the paper would be handed in empty.
  await site.getByRole('button', { name: '交卷' }).waitFor()
  for (const question of await site.getByRole('group').all())
    await question.getByRole('radio').first().check()
  await site.getByRole('button', { name: '交卷' }).click()
  // The score shows that the answers have been taken in. Going back earlier could leave the page
  // before they were sent.
  await expect(site.getByRole('heading')).toContainText('得分')
  await goBack(page)
}

test('today\'s tasks are ticked off one by one, also what was heard without a network', async ({ page, learner }) => {
  await followSound(page)
  const ends = watchCalls(page, 'taskEnd4Course')
  await page.goto(day(204))
  await expect(page.getByRole('heading', { name: '今日任务' })).toBeVisible()

  // The report of the lesson's end fails from here on, so the tick seen after going back can't
  // come from the server's answer to it.
  await spoil(page, { taskEnd4Course: 'fail' })
  await press(page, '阳明之为病', '去听课')
  await hear(page)
  // The array must match in length too, so this also proves that one report was sent so far. The
  // camp and content ids come as strings, the task and lesson ids as numbers.
  await expect.poll(() => ends).toMatchObject([{ trainingCampId: '2', trainingCampContentId: '204', trainingCampTaskId: 20411, conId: 1804, playProcess: 100, token: learner.token }])
  await goBack(page)
  await expect(section(page, '阳明之为病').getByRole('button', { name: '听课已完成' })).toBeVisible()

  // the phone has ended the app meanwhile
  await spoil(page, {})
  await page.reload()
  // The failed report was the first call, so a second one means that it was sent again after the
  // app started anew.
  await expect.poll(() => ends.length).toBeGreaterThan(1)
  // The list of unsent reports has to be emptied once the server has them, or each start would
  // send them again.
  await expect.poll(() => page.evaluate(() => localStorage.unsentTaskEnds)).toBe('[]')
  // With the phone's own record gone, the tick after the next reload can come from the server
  // alone.
  await page.evaluate(() => localStorage.removeItem('unsentTaskEnds'))
  await page.reload()
  await expect(section(page, '阳明之为病').getByRole('button', { name: '听课已完成' })).toBeVisible()

  await press(page, '阳明之为病', '去写作业')
  await takeTest(page)
  await expect(section(page, '阳明之为病').getByRole('button', { name: '作业已完成' })).toBeVisible()

  // the server hears late of what was read
  await spoil(page, { playProgress: 'fail' })
  // This lesson is an article, so opening it and going back is enough for the tick, even while the
  // progress report fails.
  await press(page, '桂枝汤后面', '去听课')
  await expect(page).toHaveURL(/curriulum-article.*isLearn=0/)
  await expect(top(page).getByRole('heading', { name: '桂枝汤后面' })).toBeVisible()
  await goBack(page)
  await expect(section(page, '桂枝汤后面').getByRole('button', { name: '听课已完成' })).toBeVisible()
})

test('what was finished elsewhere is ticked off when the learner returns to the app', async ({ page, learner: { token } }) => {
  await page.goto(day(204))
  await expect(section(page, '阳明之为病').getByRole('button', { name: '去听课' })).toBeVisible()
  await leaveApp(page)
  // The end is reported outside the page, under the task id of this very lesson. The page can find
  // out only by asking the server again on return.
  await page.request.post('/sample/course/api/trainingCamp/taskEnd4Course', { data: { token, trainingCampTaskId: 20411 } })
  await returnToApp(page)
  await expect(section(page, '阳明之为病').getByRole('button', { name: '听课已完成' })).toBeVisible()
})

test('the tasks of a day that has gone by overnight no longer pass for those of today', async ({ page }) => {
  // The clock must be in place before the page loads, so that the app's own dates and timers come
  // from it.
  await page.clock.install()
  await page.goto(day(204))
  await expect(page.getByRole('heading', { name: '今日任务' })).toBeVisible()
  await leaveApp(page)
  // Moves the date on by 86,400,000 ms without running any timers, so the new day has to be
  // noticed on the return to the app.
  await page.clock.setSystemTime(Date.now() + 24 * 3_600_000)
  await returnToApp(page)
  await expect(page.getByRole('heading', { name: '第四天任务' })).toBeVisible()
  // The page was first opened with isArrive=2. The heading must hold after a fresh start too, not
  // just on the page that saw the day change.
  await page.reload()
  await expect(page.getByRole('heading', { name: '第四天任务' })).toBeVisible()
  await press(page, '阳明之为病', '去听课')
  await expect(page).toHaveURL(/curriulum-detail-video/)
  // An entry that is absent and one that holds null both pass: a lesson begun from a past day must
  // not be remembered as a task under way.
  expect(await page.evaluate(() => localStorage.begunTasks ?? 'null')).toBe('null')
})

test('at midnight, the tasks in front of the learner are loaded anew, and yesterday\'s don\'t stay when they fail to come', async ({ page }) => {
  await page.clock.install()
  await page.goto(week(1202))
  await expect(page.getByRole('heading', { name: '本周任务' })).toBeVisible()
  // Made after the first list is on screen, so that the first load isn't counted.
  const lists = watchCalls(page, 'getWeekTaskList')
  // A minute of running timers on the same day must cause no request; the list is loaded anew for
  // a new date, not at intervals.
  await page.clock.runFor(60_000)
  expect(lists).toEqual([])
  await spoil(page, { getWeekTaskList: 'fail' })
  await page.clock.setSystemTime(Date.now() + 24 * 3_600_000)
  // Setting the time alone fires nothing. These ten seconds let the page's own timer run and find
  // the new date, with the learner never leaving the app.
  await page.clock.runFor(10_000)
  await expect(page.getByText('任务没有加载出来')).toBeVisible()
  // Yesterday's buttons have to go although nothing replaces them, or the learner would work on
  // tasks that no longer count.
  await expect(page.getByRole('button', { name: '去听课' })).toHaveCount(0)
})

test('nobody reads on Monday that the homework of this week is overdue', async ({ page }) => {
  // The one day in the list is the last of its week, so a step of 24 hours ends the week as well
  // as the day.
  const sunday = { weekDay: '周日', weekDate: '', isLock: 0, isOverdue: 0, weekId: 1, trainingCampId: 12, trainingCampContentId: 1201, taskInfoVoList: [] }
  const lastWeek = { title: '第一周', weekHomeworkStatus: 1, weekHomeworkFinish: 0 }
  await page.clock.install()
  await answer(page, 'getWeekTaskList', { ...lastWeek, taskInfoVoList: [sunday] }, 1)
  await page.goto(week(1201))
  await expect(page.getByRole('heading', { name: '本周任务' })).toBeVisible()
  await leaveApp(page)
  await page.clock.setSystemTime(Date.now() + 24 * 3_600_000)
  // On Monday the same week comes back with the homework status gone from 0 to 2 and the day
  // overdue. The heading must turn from 本周任务 to 第一周任务 along with it.
  await answer(page, 'getWeekTaskList', { ...lastWeek, weekHomeworkFinish: 2, taskInfoVoList: [{ ...sunday, isOverdue: 1 }] })
  await returnToApp(page)
  await expect(page.getByText('作业已逾期')).toBeVisible()
  await expect(page.getByRole('heading', { name: '第一周任务' })).toBeVisible()
})

test('a test whose address comes late opens nothing above another page', async ({ page }) => {
  // Gives the task page something to go back to, and the check at the end an address to compare
  // with.
  await page.goto('/pages/listening/listening')
  await page.goto(day(204))
  const test = await hold(page, 'homeworkEvaluation4TC')
  await press(page, '阳明之为病', '去写作业')
  // The request has to be under way before the learner leaves; otherwise the answer wouldn't be
  // late.
  await test.asked
  await goBack(page)
  await test.release()
  await expect(page).toHaveURL('/pages/listening/listening')
})

test('a day that has passed can be studied, but no longer counts', async ({ page }) => {
  await followSound(page)
  const reports = watchCalls(page, 'playProgress')
  const ends = watchCalls(page, 'taskEnd4Course')
  await page.goto(day(201, 1))
  await expect(page.getByRole('heading', { name: '第一天任务' })).toBeVisible()
  await press(page, '太阳之为病', '去写作业')
  await expect(page.getByRole('alertdialog')).toContainText('当前自测任务期限已过')
  await tapBeside(page)
  await expect(page.getByRole('alertdialog')).toBeHidden()

  await press(page, '太阳之为病', '去听课')
  await hear(page)
  // Hearing a past lesson still reports its progress up to 100. Waiting for that also gives the
  // empty `ends` below its meaning: the lesson has really run out by then.
  await expect.poll(() => reports.some(({ playProcess }) => playProcess === 100)).toBe(true)
  await goBack(page)
  await expect(section(page, '太阳之为病').getByRole('button', { name: '去听课' })).toBeVisible()
  expect(ends).toEqual([])
})

test('a week: what is over, what counts today, what is to come', async ({ page }) => {
  await followSound(page)
  const ends = watchCalls(page, 'taskEnd4CourseWeek')
  await page.goto(week(1202))
  await expect(page.getByRole('heading', { name: '本周任务' })).toBeVisible()
  const days = page.locator('.week-day')
  await expect(days).toHaveCount(7)

  // nth counts from 0, so this is the seventh day, which is still to come; nth(1) below has passed
  // and nth(3) is today.
  await days.nth(6).getByRole('button', { name: '去听课' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('当前任务还未开放')
  await page.getByRole('button', { name: '我知道了' }).click()

  // nobody is led on who has closed the notice
  const notice = page.getByRole('dialog', { name: '任务期限已过' })
  await days.nth(1).getByRole('button', { name: '去听课' }).click()
  // Lets the countdown begin before closing the notice, so that a timer is really running which
  // must then be stopped.
  await expect(notice).toContainText('4s后')
  await tapBeside(page)
  await expect(notice).toBeHidden()
  await days.nth(1).getByRole('button', { name: '去听课' }).click()
  // Opened again, it has to start from 5 and not go on from where the closed one stood. This time
  // it is left alone and leads on by itself.
  await expect(notice).toContainText('5s后自动为您跳转至播放页')
  await expect(page).toHaveURL(/curriulum-detail-video.*isCollection=true/)
  await goBack(page)
  await days.nth(1).getByRole('button', { name: '去听课' }).click()
  await notice.getByRole('button', { name: '直接观看' }).click()
  await expect(page).toHaveURL(/curriulum-detail-video/)
  await goBack(page)

  const today = days.nth(3)
  await today.getByRole('button', { name: '去听课' }).first().click()
  // the camp has no handout for what sounds next, and nobody is to buy the course for it
  const refusal = page.waitForResponse(async reply => reply.url().endsWith('/getCourseWareById4App') && (await reply.json()).code === 551)
  await hear(page)
  await arrived(refusal)
  await expect(page).toHaveURL(/curriulum-detail-video/)
  await sounds(page)
  await page.getByRole('tab', { name: '课件' }).click()
  await expect(page.getByText('还是没有找到本节课程的课件')).toBeVisible()
  // One report for the one lesson that belongs to today; the two visits to the past day's lesson
  // have left none here.
  await expect.poll(() => ends).toMatchObject([{ trainingCampContentId: '1202', trainingCampTaskId: 120241, weekId: 12024 }])
  await goBack(page)
  await expect(today.getByRole('button', { name: '听课已完成' })).toBeVisible()
  await today.getByRole('button', { name: '课后自测' }).click()
  await takeTest(page)
  // The score depends on which first choices happen to be right, so a text such as 自测得分/80分 passes
  // with any number.
  await expect(today.getByRole('button', { name: /自测得分\/\d+分/ })).toBeVisible()
})

test('a week\'s homework leads on as far as it is', async ({ page }) => {
  // Status 0 means not yet published. The publishing time 三 becomes part of the notice below,
  // which reads 将于本周三发布.
  await answer(page, 'getWeekTaskList', { title: '第一周', weekHomeworkStatus: 0, weekHomeworkDesc: '写一味药', weekHomeworkPublishTime: '三', tips: '<p>本周内完成，本周内有效</p>' }, 1)
  await page.goto(week(1201, 1))
  await expect(page.getByRole('heading', { name: '第一周任务' })).toBeVisible()
  // without days there is nothing to be done in time
  await expect(page.getByText('本周内完成')).toBeHidden()
  await page.getByRole('button', { name: '作业还未发布' }).click()
  await expect(page.getByRole('alertdialog')).toContainText('抱歉，当前作业未发布，将于本周三发布')

  // Published, handed in and corrected, with classmates' work to see: these flags together bring
  // up the two buttons pressed next.
  await answer(page, 'getWeekTaskList', { title: '第一周', weekHomeworkStatus: 1, weekHomeworkFinish: 1, otherHomework: 1, isCorrect: 1, userWeekHomeworkId: 7, questionHomeworkId: 8 })
  await page.reload()
  await page.getByRole('button', { name: '我的助教点评' }).click()
  await expect(page).toHaveURL(/training-camp\/week-homework-detail\?/)
  // searchParams undoes the percent-encoding, so the value is compared with the bare identifier.
  expect(new URL(page.url()).searchParams.get('userWeekHomeworkId')).toBe(writeIdentifier(7))
  await page.goBack()
  await page.getByRole('button', { name: '看下同学的作业' }).click()
  await expect(page).toHaveURL(/training-camp\/week-homework-list\?/)
  expect(new URL(page.url()).searchParams.get('questionHomeworkId')).toBe(writeIdentifier(8))
})

test('tasks that do not come can be asked for again, and stay when a later answer fails', async ({ page }) => {
  await spoil(page, { getDayTaskList: 'fail' })
  await page.goto(day(204))
  await expect(page.getByText('任务没有加载出来')).toBeVisible()
  await spoil(page, {})
  await page.getByRole('button', { name: '再试一次' }).click()
  await press(page, '桂枝汤后面', '去听课')
  // The list has loaded once by now. A refresh that fails on the same day must leave it standing,
  // unlike at midnight, when the old tasks have to go.
  await spoil(page, { getDayTaskList: 'fail' })
  await goBack(page)
  await expect(section(page, '桂枝汤后面')).toBeVisible()
})
