/*
 * Answers the camp pages: the header, the camp lists, a camp's introduction and the sign-up.
 * Nearly every answer starts from standingOf, which works out anew on each request how the learner
 * stands with a camp, and codes turns that one word into the number and text each page wants.
 * Signing up goes through join, so the next request finds another standing without anything here
 * being updated. Classes of the private school are left out of the lists but can still be found by
 * id.
 */
import type { Endpoints, Learner } from '../server.ts'
import type { Camp } from './camps.ts'
import type { Standing } from './learners.ts'
import { countText } from '../articles.ts'
import { toCard as toCourseCard } from '../course-centre.ts'
import { paged, picture, Refusal } from '../server.ts'
import { courseOf } from '../study.ts'
import { camps } from './camps.ts'
import { rankingOf } from './classmates.ts'
import { coinsFor, finishOf, join, membershipOf, standingOf } from './learners.ts'
import { currentOf, findCamp, periodsOf, stageOf } from './periods.ts'

/** How each standing is told: the list's card, the header's card, and the button of the introduction. */
const codes: Record<Standing, { card: [number, string], seal: number, button: [number, string] }> = {
  open: { card: [1, '可报名'], seal: 3, button: [1, '立即参加'] },
  full: { card: [3, '名额已满'], seal: 5, button: [5, '名额已满'] },
  signedUp: { card: [5, '已报名'], seal: 4, button: [2, '已报名，等待开营'] },
  active: { card: [2, '进行中'], seal: 1, button: [3, '去做任务'] },
  removed: { card: [6, '已移出'], seal: 2, button: [4, '查看训练营'] },
  finished: { card: [4, '已结束'], seal: 6, button: [6, '活动已结束，去看看'] },
  over: { card: [3, '已结束'], seal: 0, button: [6, '活动已结束，去看看'] },
}

/**
 * Needs a camp with at least one period, since the first and the last are read without a check.
 */
export function dateText(camp: Camp) {
  const periods = periodsOf(camp)
  // A period ends at the midnight after its last day, so one day is taken off. Seven one-day
  // periods from 1 May end on 8 May at 0:00 and read 5月1日—5月7日.
  return [periods[0]!.start, periods.at(-1)!.end.subtract(1, 'day')].map(day => day.format('M月D日')).join('—')
}

/**
 * Camp.people does not include the learner, who is added here once a member. In a school class
 * everybody counts as a member, so there the one is added for all.
 */
export const countPeople = (camp: Camp, learner: Learner) => camp.people + (membershipOf(camp, learner) ? 1 : 0)

function toCard(camp: Camp, learner: Learner) {
  const [userStatus, userStatusDesc] = codes[standingOf(camp, learner)].card
  return {
    id: camp.id,
    type: camp.type,
    listCover: picture(camp.theme, 672, 244),
    days: camp.type ? 0 : camp.periods.length,
    activityTheme: camp.theme,
    activityTime: dateText(camp),
    userStatus,
    userStatusDesc,
    enterNum: countPeople(camp, learner),
  }
}

/** What the header says of the tasks. */
function taskStatus(camp: Camp, standing: Standing, learner: Learner): [number, string] {
  // An active camp is running, so currentOf surely finds a period. Camps with a type go by weeks,
  // the others by days, hence the two pairs of texts.
  if (standing === 'active') {
    const isDone = finishOf(currentOf(camp)!, learner)
    return camp.type ? isDone ? [10, '本周任务已完成'] : [8, '本周任务未完成'] : isDone ? [2, '今日任务已完成'] : [1, '今日任务未完成']
  }
  // The table has no entry for active, and the cast hides that from the type checker. It relies on
  // the branch above having returned.
  return ({ open: [4, ''], full: [6, '名额已满'], signedUp: [6, '已报名，等待开营'], removed: [3, '您已被移出训练营'], finished: [5, '活动已结束'], over: [5, '活动已结束'] } as const)[standing] as [number, string]
}

function toHeadCard(camp: Camp, learner: Learner) {
  const standing = standingOf(camp, learner)
  // Before the camp starts there is no current period: the content id is then null and the title
  // is that of the first period. After the end the last period stays current.
  const current = currentOf(camp)
  const [userTaskStatus, userTaskStatusDesc] = taskStatus(camp, standing, learner)
  return {
    trainingCampId: camp.id,
    trainingCampContentId: current?.id ?? null,
    type: camp.type,
    trainingCampName: camp.theme,
    trainingCampContentName: (current ?? periodsOf(camp)[0]!).title,
    activityStatus: codes[standing].seal,
    userTaskStatus,
    userTaskStatusDesc,
    timePeriod: dateText(camp),
    userRank: rankingOf(camp, current, learner).find(({ isOwn }) => isOwn)?.rank ?? '无',
    enterNumDesc: `${countText(countPeople(camp, learner))}人参与`,
  }
}

/**
 * Filtered once, when the module loads. Leaving school classes out matters for joinedBy too:
 * membershipOf calls everybody a member of those, so they would turn up as joined for every
 * learner.
 */
const listed = camps.filter(({ isSchool }) => !isSchool)
const joinedBy = (learner: Learner) => listed.filter(camp => membershipOf(camp, learner))

/** A camp in which something is left to do now. */
export const dueCampOf = (learner: Learner) => joinedBy(learner).find(camp => standingOf(camp, learner) === 'active' && !finishOf(currentOf(camp)!, learner))

/**
 * Renames the fields of a course card to those the introduction expects. The same values go by
 * other names there, such as title and courseName.
 */
function courseRow(id: number) {
  const { courseId, title, photo, descr, labels, isHot, vipTypeDesc, countPeople, isFreeCount } = toCourseCard(courseOf(id))
  return { courseId, courseName: title, listPhoto: photo, descr, courseLabel: labels, isHot, vipType: 1, vipTypeDesc, peopleNum: countPeople, isFree: isFreeCount ? 1 : 0 }
}

/**
 * The coins come from coinsFor, but the limits in the text, one week or three days in a row, are
 * written out. They have to agree with removalOf in learners.ts.
 */
function rules(camp: Camp) {
  const { type, periods } = camp
  return type
    ? `<ol><li>一共${periods.length}周，有课的日子零点开放，听课和自测当天完成才算。</li><li>一周的任务全部完成，可以得${coinsFor(camp)}枚青穹通宝。</li><li>有一周没有全部完成，会被移出训练营。</li></ol>`
    : `<ol><li>一共${periods.length}天，每天零点换新任务，当天做完才算。</li><li>完成一天，可以得${coinsFor(camp)}枚青穹通宝。</li><li>连续三天没有完成，会被移出训练营。</li></ol>`
}

export default {
  // where there is something to do comes first
  '/api/trainingCamp/getTCHeadInfoList': (_, learner) => {
    // The order is also a filter: camps that are full, finished or over never reach the header.
    // With two active, one signed up and four open, the five cards are the two, the one and the
    // first two open ones.
    const order: Standing[] = ['active', 'signedUp', 'open', 'removed']
    return order.flatMap(standing => listed.filter(camp => standingOf(camp, learner) === standing)).slice(0, 5).map(camp => toHeadCard(camp, learner))
  },
  // the camps that a course leads to, all of them, or the learner's own
  '/api/trainingCamp/getTCWeekList': ({ courseId, isMyself, ...page }, learner) => {
    // Number makes the text '0' count as no, which would be truthy as a string. A missing value
    // becomes NaN and counts as no as well.
    const found = Number(isMyself) ? joinedBy(learner) : listed
    // Camps that are over drop out only when a course is asked for. One that the learner took part
    // in is finished, not over, and stays.
    const isOfCourse = (camp: Camp) => camp.courses.includes(Number(courseId)) && standingOf(camp, learner) !== 'over'
    return paged(found.filter(camp => !courseId || isOfCourse(camp)).map(camp => toCard(camp, learner)), page)
  },
  '/api/trainingCamp/getTCPropaganda': ({ trainingCampId }, learner) => {
    const camp = findCamp(trainingCampId)
    const [buttonStatus, buttonStatusDesc] = codes[standingOf(camp, learner)].button
    return {
      activityTheme: camp.theme,
      activityImage: picture(camp.theme, 750, 420),
      courseList: camp.courses.map(courseRow),
      ruleDesc: camp.about + rules(camp),
      buttonStatus,
      buttonStatusDesc,
    }
  },
  '/api/trainingCamp/tcSignUpWeekPre': (_, learner) => joinedBy(learner).filter(camp => stageOf(camp) !== 'ended').length,
  // /sample/faults?tcSignUpWeek=early signs up as if on the first day, for camps that are over, too
  '/api/trainingCamp/tcSignUpWeek': ({ trainingCampId }, learner, wish) => {
    // The checks run in this order, and the first that fails decides the message. The login comes
    // before the camp is even looked up.
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    const camp = findCamp(trainingCampId)
    // Learners who were removed are still members, so they cannot sign up a second time. School
    // classes also stop here, as everybody is a member of them.
    if (membershipOf(camp, learner))
      throw new Refusal(630, '您已经报过名了')
    if (camp.isFull)
      throw new Refusal(625, '抱歉，名额刚刚满了')
    if (stageOf(camp) === 'ended' && wish !== 'early')
      throw new Refusal(626, '活动已经结束了')
    // An early start is dated to the first period, so past periods that were not finished count as
    // missed. On the fifth day of a running day camp that makes four, and the learner is removed
    // at once.
    join(camp, learner, wish === 'early')
    return true
  },
} satisfies Endpoints
