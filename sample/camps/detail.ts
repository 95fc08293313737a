/*
 * Answers what a camp's page shows: the camp itself, the learner's plan and standing, and the
 * rankings. Handlers find the camp by id, take its periods, and ask the learner's record what is
 * finished. Daily and weekly paths often share one function, which branches on camp.type where
 * wording or codes differ.
 */
import type { Endpoints, Learner } from '../server.ts'
import type { Camp } from './camps.ts'
import { picture, Refusal } from '../server.ts'
import { courseOf } from '../study.ts'
import { classmates, rankingOf } from './classmates.ts'
import { countPeople } from './home.ts'
import { coinsFor, finishOf, membershipOf, removalOf, standingOf } from './learners.ts'
import { currentOf, findCamp, periodsOf, stageOf } from './periods.ts'

function planOf({ trainingCampId }: any, learner: Learner) {
  const camp = findCamp(trainingCampId)
  // Index of the first period that is closed to the learner: with 2, the third period and those
  // after it are locked.
  const removal = removalOf(camp, learner)
  // A week's last day is the one before period.end, so an end on 8 March is shown as 3.7.
  return periodsOf(camp).map((period, index) => ({
    trainingCmpContentId: period.id,
    isArrive: period.isArrive,
    isLock: index >= removal ? 1 : 0,
    isFinish: finishOf(period, learner) ? 1 : 0,
    tongBaoDesc: `+${coinsFor(camp)}`,
    dayTime: period.start.format('M.D') + (camp.type ? `-${period.end.subtract(1, 'day').format('M.D')}` : ''),
    ...camp.type && { taskTitle: `第${index + 1}周` },
  }))
}

/** How the learner stands now. Codes differ for days and weeks. */
function statusOf(camp: Camp, learner: Learner): [number, string] {
  const standing = standingOf(camp, learner)
  // No period is current outside the camp's run, so that has to be checked before asking for its
  // finish.
  const isDone = currentOf(camp) && finishOf(currentOf(camp)!, learner)
  switch (standing) {
    // A weekly camp answers 10 or 8, a daily one 2 or 1, depending on whether the current period
    // is done.
    case 'active': return camp.type ? isDone ? [10, '本周任务已完成'] : [8, '去完成'] : isDone ? [2, '已完成'] : [1, '未完成']
    case 'removed': return [3, '很抱歉，您已被移出训练营']
    case 'signedUp': return [13, `报名成功，${periodsOf(camp)[0]!.start.format('M月D日')}开营`]
    case 'finished': return periodsOf(camp).every(period => finishOf(period, learner)) ? [6, '恭喜您，全部任务都完成了'] : [5, '本次训练营已结束']
    // Covers open, full and over, where the learner has no part in the camp.
    default: return [4, '您未参与本次训练营活动']
  }
}

function ownRank({ trainingCampId }: any, learner: Learner) {
  const camp = findCamp(trainingCampId)
  const [rankStatus, rankStatusDesc] = statusOf(camp, learner)
  // Without a current period, or before the learner has finished it, the ranking has no own row
  // and the rank reads 无.
  return { rankStatus, rankStatusDesc, myRank: rankingOf(camp, currentOf(camp), learner).find(({ isOwn }) => isOwn)?.rank ?? '无' }
}

function rowsOf({ trainingCampId, trainingCampContentId, isPreWeek }: any, learner: Learner) {
  const camp = findCamp(trainingCampId)
  const periods = periodsOf(camp)
  const index = periods.findIndex(({ id }) => id === Number(trainingCampContentId))
  // Number is needed because the text '0' would count as true. Asking for the week before the
  // first gives index -1, hence no period and an empty ranking.
  return rankingOf(camp, periods[Number(isPreWeek) ? index - 1 : index], learner)
}

function ranking(params: any, learner: Learner) {
  const rankList = rowsOf(params, learner)
  const camp = findCamp(params.trainingCampId)
  const own = rankList.find(({ isOwn }) => isOwn)
  // Someone without a finish is sent to the tasks only while active and looking at the current
  // week, as a past week can't be caught up from here.
  return { rankList, taskStatusDesc: stageOf(camp) === 'waiting' ? '开营以后，先做完任务的人排在前面' : '', myRank: own?.rank ?? '无', myRankDesc: own?.completeTime ?? (standingOf(camp, learner) === 'active' && !Number(params.isPreWeek) ? '去做任务' : '未完成') }
}

export default {
  '/api/trainingCamp/getTCInfo': ({ trainingCampId }, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    const camp = findCamp(trainingCampId)
    return {
      type: camp.type,
      activityTheme: camp.theme,
      homepageImage: picture(camp.theme, 750, 420),
      participateNum: countPeople(camp, learner),
      trainingCampContentId: currentOf(camp)?.id ?? null,
      trainingCampStatus: { waiting: 1, running: 2, ended: 3 }[stageOf(camp)],
      enrollStatus: membershipOf(camp, learner) ? 1 : 0,
    }
  },
  '/api/trainingCamp/getDayTaskFinishList': ({ trainingCampId }) => {
    const camp = findCamp(trainingCampId)
    // Names the first five classmates, and only while the camp runs.
    return stageOf(camp) === 'running' ? classmates.slice(0, 5).map(({ alias }) => ({ taskDesc: `${alias} 刚刚完成了${camp.type ? '本周' : '今日'}任务` })) : []
  },
  '/api/trainingCamp/getPersonalRecord': planOf,
  '/api/trainingCamp/getPersonalRecordWeek': planOf,
  '/api/trainingCamp/getMyRankInfo': ownRank,
  '/api/trainingCamp/getMyRankInfoWeek': ownRank,
  '/api/trainingCamp/getLeaderboard': (params, learner) => rowsOf(params, learner).slice(0, 3),
  '/api/trainingCamp/getLeaderboardWeek': (params, learner) => {
    const list = rowsOf(params, learner).slice(0, 3)
    // Reads the period's number from the last two digits of its id: one ending in 03 has a week
    // before it, one ending in 01 has none.
    return { list, taskStatus: list.length ? 1 : 0, taskStatusDesc: '当前还没有学员完成本周任务', isHasPreWeek: Number(params.trainingCampContentId) % 100 > 1 ? 1 : 0 }
  },
  // the course that the camp begins with
  '/api/trainingCamp/getTCLink': ({ trainingCampId }) => {
    const camp = findCamp(trainingCampId)
    const { id, title } = courseOf(camp.courses[0]!)
    const about = { waiting: '不等开营，也可以自己先听', running: '营里的课，在这里可以接着听', ended: '结营了，课还可以接着听' }[stageOf(camp)]
    // Keeps the part of the title before a full-width colon, or the whole title if it has none.
    return { image: picture(title, 686, 200, `${title.split('：')[0]}\n\n${about}`), linkType: 1, businessType: 1, businessId: id, url: '', params: '' }
  },
  '/api/trainingCamp/getTCDayRankList': ranking,
  '/api/trainingCamp/getTCWeekRankList': ranking,
} satisfies Endpoints
