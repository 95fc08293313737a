/*
 * Serves the points ranking of a private school class and the rules for it. Points are not stored
 * but summed up from the finished tasks on each request.
 */
import type { Endpoints, Learner } from '../server.ts'
import type { Camp } from './camps.ts'
import { profileOf } from '../profile.ts'
import { classmates } from './classmates.ts'
import { endOf } from './learners.ts'
import { findCamp, periodsOf, tasksOf } from './periods.ts'

/** Study points of a class: five for a lesson, ten for a test. */
const pointsOf = (camp: Camp, learner: Learner) => periodsOf(camp).flatMap(tasksOf).filter(task => endOf(task, learner)).reduce((sum, { kind }) => sum + (kind === 'test' ? 10 : 5), 0)

export default {
  '/api/privateSchool/getPSDayRankList': ({ trainingCampId }, learner) => {
    const { alias, face } = profileOf(learner)
    const totalIntegral = pointsOf(findCamp(trainingCampId), learner)
    // Classmates have fixed points: 125, 115, 105 and so on. The learner's row is added last and
    // the sort is stable, so on equal points the learner comes after the classmate: with 105,
    // behind the third.
    const rankList = [...classmates.map((mate, index) => ({ ...mate, isOwn: false, totalIntegral: 125 - index * 10 })), { alias, face, isOwn: true, totalIntegral }]
      .sort((one, other) => other.totalIntegral - one.totalIntegral)
      .map((row, index) => ({ ...row, rank: index + 1 }))
    // The learner's own row was added above, so it is surely found.
    return { rankList, totalIntegral, myRank: rankList.find(({ isOwn }) => isOwn)!.rank, taskStatusDesc: '' }
  },
  '/api/privateSchool/getPSIntegralRule': () => `
    <h3>怎样得到积分</h3>
    <ul><li>听完一节课，或者读完一篇文章：5分。</li><li>交一份自测：10分，分数高低不影响积分。</li></ul>
    <h3>怎样排名</h3>
    <p>按总分从高到低。分数相同的，名次按加入班级的先后。重听已经学过的课，不再加分。</p>
    <p>积分只在这个班里有用，不能兑换青穹通宝。结业要看作业和出勤，排在后面也一样能毕业。</p>`,
} satisfies Endpoints
