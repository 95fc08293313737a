/*
 * Gives the tasks of a camp's day or week, takes the news that a lesson was finished and hands out
 * the addresses of self-tests. Both task lists pass through openPeriod, which refuses closed
 * periods and pays the coins for finished ones. The pages rely on that visit: finishing a task
 * only records it, and the coins come when the learner next opens the list. Whether a task is done
 * is asked of endOf each time.
 */
import type { Endpoints, Learner } from '../server.ts'
import type { Day, Task } from './periods.ts'
import dayjs from 'dayjs'
import { picture, Refusal } from '../server.ts'
import { handedIn } from './homework.ts'
import { coinsFor, endOf, finishTask, payFinished, removalOf } from './learners.ts'
import { findCamp, findPeriod, periodsOf, weekdayOf } from './periods.ts'
import { lessonTest, testAddress } from './self-tests.ts'

/**
 * Lessons and tests share most fields. Only a lesson carries albumId, while a test has the task id
 * as homeworkId, and its score or an empty text.
 */
function toTask(task: Task, learner: Learner, isOverdue: boolean) {
  const { kind, albumId, ...rest } = task
  const end = endOf(task, learner)
  return {
    ...rest,
    isFinish: end ? 1 : 0,
    ...kind === 'lesson' ? { albumId } : { homeworkId: task.taskId, isOverdue: isOverdue ? 1 : 0, totalValue: end?.score ?? '' },
  }
}

function sectionsOf({ sections, start }: Day, learner: Learner) {
  // Compared with the start of today, so today's own test is not overdue before midnight.
  const isOverdue = start.isBefore(dayjs().startOf('day'))
  // Tasks become fields named course and homework, which works because a section holds one lesson
  // and at most one test. A second of either kind would overwrite the first.
  return sections.map(({ sectionName, tasks }) => ({
    sectionName,
    ...Object.fromEntries(tasks.map(task => [task.kind === 'lesson' ? 'course' : 'homework', toTask(task, learner, isOverdue)])),
  }))
}

/** The tasks of days to come, and of those who had to leave, stay closed. */
function openPeriod({ trainingCampId, trainingCampContentId }: any, learner: Learner) {
  const camp = findCamp(trainingCampId)
  const period = findPeriod(trainingCampContentId)
  // Periods before the removal stay open. A day camp learner who missed the first three days has
  // removalOf 3, so indexes 0 to 2 open and those from 3 on are refused. Without a removal the
  // limit is Infinity.
  if (!period.isArrive || periodsOf(camp).findIndex(({ id }) => id === period.id) >= removalOf(camp, learner))
    throw new Refusal(1001, '未到开启任务时间')
  // learners come back here from every task
  payFinished(camp, period, learner)
  return { camp, period }
}

/**
 * With a conId, the task is finished only if that lesson belongs to it, albums aside. The answer
 * is false when nothing could be recorded.
 */
const finish: Endpoints[string] = ({ trainingCampTaskId, conId }, learner) => finishTask(trainingCampTaskId, learner, { conId })

export default {
  '/api/trainingCamp/getDayTaskList': (params, learner) => {
    const { camp, period } = openPeriod(params, learner)
    return {
      title: period.title,
      headImage: picture(`${camp.theme} ${period.title}`, 750, 320),
      ruleDesc: '<p>听完整节课，任务会自己打勾；文章读到底就算完成。自测交卷以后可以看答案。</p><p>今天的任务到零点为止。错过的课随时能补听，但不再计入完成。</p>',
      taskInfoVoList: period.days.flatMap(day => sectionsOf(day, learner)),
    }
  },
  '/api/trainingCamp/getWeekTaskList': (params, learner) => {
    const { camp, period } = openPeriod(params, learner)
    // Found under the plain week id, as placeOf builds it when no task is named. Below,
    // weekHomeworkFinish is 1 for handed in, 2 for a past week without homework and 0 while it can
    // still come.
    const homework = handedIn(learner)[period.id]
    return {
      title: period.title,
      headImage: picture(`${camp.theme} ${period.title}`, 750, 320),
      ruleDesc: '<p>每天零点开放新的一节。当天没有听的课可以补看，自测过了当天就不能再交。</p>',
      tips: `<p>每天的课和自测，当天完成才算数。${camp.isSchool ? '每听完一节得5分，每交一份自测得10分' : `全部完成，可得${coinsFor(camp)}枚青穹通宝`}。</p>`,
      taskInfoVoList: period.days.map((day) => {
        // Days after today are locked and days before it overdue; today is neither. The tasks of
        // locked days are sent along all the same.
        const today = dayjs().startOf('day')
        return {
          weekDay: weekdayOf(day.start),
          weekDate: day.start.format('M.D'),
          isLock: day.start.isAfter(today) ? 1 : 0,
          isOverdue: day.start.isBefore(today) ? 1 : 0,
          weekId: day.weekId,
          trainingCampId: camp.id,
          trainingCampContentId: period.id,
          taskInfoVoList: sectionsOf(day, learner),
        }
      }),
      // a class writes for its lessons, not for its weeks
      ...!camp.isSchool && {
        weekHomeworkDesc: '写一写这一周学到的东西',
        weekHomeworkStatus: 1,
        weekHomeworkFinish: homework ? 1 : period.isArrive === 1 ? 2 : 0,
        weekHomeworkPublishTime: '周一',
        otherHomework: homework ? 1 : 0,
        isCorrect: homework?.isCorrect ? 1 : 0,
        userWeekHomeworkId: homework?.userWeekHomeworkId ?? '',
        questionHomeworkId: period.id,
      },
    }
  },

  '/api/trainingCamp/taskEnd4Course': finish,
  '/api/trainingCamp/taskEnd4CourseWeek': finish,
  '/api/privateSchool/taskEnd4CoursePS': finish,

  // only the first lessons of all have a test of their own
  '/api/open/homeworkEvaluation': ({ materialId }, learner) => Number(materialId) === 101 ? lessonTest('太阳病小测验', 1, learner) : null,
  '/api/open/homeworkEvaluation4TC': ({ trainingCampTaskId }, learner) => ({ activityUrl: testAddress(trainingCampTaskId, learner) }),
  '/api/open/homeworkEvaluation4TCWeek': ({ trainingCampTaskId }, learner) => ({ activityUrl: testAddress(trainingCampTaskId, learner) }),
  '/api/trainingCamp/getWjxAnswerUrl4TC': ({ trainingCampTaskId }, learner) => testAddress(trainingCampTaskId, learner),
} satisfies Endpoints
