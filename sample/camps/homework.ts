/*
 * Hands out homework questions, takes in answers and shows them again to their writer, to friends
 * and in the class album. Submitting stores one sheet object in two places: under its place in the
 * learner's own record, and under its id in a map shared by all. Because both hold the same
 * object, opening a sheet or the passing of its minute shows through either. Sheets of the sample
 * classmates come from a fixed table instead and are found by an id made of week and position.
 * Camps and the private school use the same handlers under different routes.
 */
import type { Endpoints, Learner } from '../server.ts'
import type { ClassmatesHomework } from './classmates-homework.ts'
import { randomUUID } from 'node:crypto'
import { faceOf, paged, Refusal } from '../server.ts'
import { classmatesHomework } from './classmates-homework.ts'
import { homeworkTasks } from './homework-questions.ts'
import { findCamp, findPeriod, tasksOf } from './periods.ts'

/** What a learner has handed in. */
interface OwnHomework {
  /**
   * The place of the homework followed by a random UUID, so that it can serve as a link of its
   * own.
   */
  userWeekHomeworkId: string
  /**
   * In the order of the questions: the list matches answers to questions by index alone.
   */
  answers: { answer: string, imageList: string[] }[]
  isOpen: 0 | 1
  at: number
  /** The assistant needs a minute to read it. */
  readonly isCorrect: boolean
}

/** By the id of the week; a class may have one for each task. */
export const handedIn = (learner: Learner): Record<string, OwnHomework> => learner.weekHomework ??= {}

/** What all learners have handed in, for friends to whom somebody sends the link. */
const everybodys = new Map<string, OwnHomework>()

/**
 * A week's homework is kept under the plain week id, such as 1202, and that of a single task under
 * both, such as 2102-210241. The week's task list looks sheets up by the plain id, so that form
 * must stay.
 */
const placeOf = ({ trainingCampContentId, trainingCampTaskId }: any) => trainingCampTaskId ? `${trainingCampContentId}-${trainingCampTaskId}` : String(trainingCampContentId)

/**
 * Splits the id into camp and week: 1202 gives entry 12 and its second item, at index 1. An id
 * that is no number finds nothing and is refused as well.
 */
function tasksFor(contentId: number | string) {
  const tasks = homeworkTasks[Math.floor(Number(contentId) / 100)]?.[Number(contentId) % 100 - 1]
  if (!tasks)
    throw new Refusal(1001, '这里没有作业')
  return tasks
}

/** Long answers with pictures get more. */
function scoreOf({ answers }: OwnHomework) {
  // Tags are stripped first, so markup does not count towards the length.
  const length = answers.reduce((sum, { answer }) => sum + answer.replace(/<[^>]*>/g, '').length, 0)
  // 82 to start with, one point for each full 40 characters, 4 for having pictures, and 98 at
  // most. 410 characters with a picture give 82 + 10 + 4 = 96.
  return Math.min(98, 82 + Math.floor(length / 40) + (answers.some(({ imageList }) => imageList.length) ? 4 : 0))
}

/**
 * The index counts from 0, so the third classmate of week 1202 is 1202-2. The function below takes
 * this form apart again.
 */
const idOf = (contentId: number | string, index: number) => `${contentId}-${index}`

/**
 * Gives undefined for an id that fits no classmate. With 1202-own, for example, the index becomes
 * NaN.
 */
function findClassmates(id: string): ClassmatesHomework | undefined {
  const [contentId = '', index] = id.split('-')
  return classmatesHomework[Number(contentId)]?.[Number(index)]
}

function homeworkList({ userWeekHomeworkId, ...place }: any, learner: Learner) {
  // Without a login only a sheet that some learner handed in can be seen. The bare questions and
  // the sample classmates need one.
  if (!learner.token && !everybodys.has(userWeekHomeworkId))
    throw new Refusal(527, '请先登录')
  const { trainingCampId, trainingCampContentId } = place
  const tasks = tasksFor(trainingCampContentId)
  const period = findPeriod(trainingCampContentId)
  // Found by the place asked for, not by the sheet id, which is compared only afterwards. That is
  // how a link ending in -own can lead each learner to a different sheet.
  const own = handedIn(learner)[placeOf(place)]
  // the link in the class notice leads everybody to their own
  const isOwn = Boolean(own) && [own!.userWeekHomeworkId, `${placeOf(place)}-own`].includes(userWeekHomeworkId)
  const written = isOwn ? own : everybodys.get(userWeekHomeworkId)
  // Looked for only when no learner's sheet was found, so at most one of the two sources fills in
  // the answers below.
  const classmates = userWeekHomeworkId && !written ? findClassmates(userWeekHomeworkId) : undefined
  // No id at all is fine and gives the questions without answers. An id must lead to a sheet, and
  // a classmate's must not be hidden.
  if (userWeekHomeworkId && !written && (!classmates || classmates.isHidden))
    throw new Refusal(1001, classmates ? '这份作业没有公开' : '您还没有交这份作业')
  // The comments and the score go to the writer alone, and only once the sheet counts as read.
  // Pictures are joined with commas, and a classmate's are all shown with the first question.
  return {
    list: tasks.map(({ question, least, comment }, index) => ({
      id: Number(trainingCampContentId) * 10 + index + 1,
      questionTitle: question,
      wordNumber: least ?? null,
      questionHomeworkId: trainingCampContentId,
      ...written && { answer: written.answers[index]?.answer, images: written.answers[index]?.imageList.join(), analysis: isOwn && written.isCorrect ? comment : '' },
      ...classmates && { answer: classmates.answers[index], images: index ? '' : classmates.pictures?.join() ?? '' },
    })),
    contentTitle: period.title,
    trainingCampName: findCamp(trainingCampId).theme,
    isCurWeek: period.isArrive === 2 ? 1 : 0,
    isAllowShare: 1,
    isOpen: isOwn ? own!.isOpen : 1,
    isAdminOpen: 1,
    compositeScore: isOwn && own?.isCorrect ? scoreOf(own) : null,
  }
}

/** Homework is handed in once: a learner who sends it again is told of the first. */
function submit({ answerList, ...place }: any, learner: Learner) {
  if (!learner.token)
    throw new Refusal(527, '请先登录')
  const sheets = handedIn(learner)
  // Only the period that is on now takes homework, neither a past nor a coming one.
  if (findPeriod(place.trainingCampContentId).isArrive !== 2)
    throw new Refusal(1001, '现在不是交这份作业的时间')
  const before = sheets[placeOf(place)]
  // Sending the very same answers again passes and returns the first id, so a repeated request
  // does no harm. Only different answers are refused.
  if (before && JSON.stringify(before.answers) !== JSON.stringify(answerList))
    throw new Refusal(1001, '您已经交过这份作业了')
  const own = sheets[placeOf(place)] ??= {
    userWeekHomeworkId: `${placeOf(place)}-${randomUUID()}`,
    answers: answerList,
    isOpen: 0,
    at: Date.now(),
    // A getter, so it turns true by itself 60 seconds after submitting. Spreading the sheet into a
    // new object would freeze the value of that moment.
    get isCorrect() {
      return Date.now() - this.at > 60_000
    },
  }
  everybodys.set(own.userWeekHomeworkId, own)
  return { id: own.userWeekHomeworkId }
}

/**
 * Searches the learner's own sheets only, so nobody can open or close somebody else's.
 */
function open({ userWeekHomeworkId, isOpen }: any, learner: Learner) {
  const own = Object.values(handedIn(learner)).find(own => own.userWeekHomeworkId === userWeekHomeworkId)
  if (!own)
    throw new Refusal(1001, '没有找到这份作业')
  own.isOpen = isOpen
}

function album({ trainingCampId, trainingCampContentId, ...page }: any) {
  // Refuses a week without homework, and gives the first question, which stands with every entry
  // of the album.
  const [first] = tasksFor(trainingCampContentId)
  // Rows are numbered before paging, so the index is the place in the whole list and the ids still
  // lead to the right classmate on later pages. Hidden sheets must stay in the list, marked as
  // closed, or the indexes after them would shift.
  return paged((classmatesHomework[trainingCampContentId] ?? []).map(({ alias, pictures, isHidden, isNew }, index) => ({
    id: Number(trainingCampContentId) * 100 + index,
    face: faceOf(alias),
    alias,
    questionTitle: first!.question,
    images: pictures?.join() ?? '',
    isOpen: isHidden ? 0 : 1,
    isAdminOpen: 1,
    commentStatus: isNew ? 1 : 2,
    userWeekHomeworkId: idOf(trainingCampContentId, index),
    trainingCampId,
    trainingCampContentId,
  })), page)
}

export default {
  '/api/trainingCamp/weekHomeworkList': homeworkList,
  '/api/trainingCamp/weekHomeworkSubmit': submit,
  '/api/trainingCamp/weekHomeworkOpen': open,
  '/api/trainingCamp/weekHomeworkImgUpload': ({ file }) => file,
  '/api/trainingCamp/getWeekHomeworkAlbumPage': album,
  '/api/privateSchool/psHomeworkList': homeworkList,
  '/api/privateSchool/psHomeworkSubmit': submit,
  '/api/privateSchool/psHomeworkOpen': open,
  '/api/privateSchool/psHomeworkImgUpload': ({ file }) => file,
  '/api/privateSchool/getPSHomeworkAlbumPage': album,

  // what a learner wrote in a day's self-test, beside what they ticked there
  '/api/trainingCamp/getTCHomeworkInfo': ({ trainingCampContentId }, learner) => {
    const period = findPeriod(trainingCampContentId)
    return {
      activityName: period.title,
      homeworkList: tasksOf(period).flatMap(({ taskId }) => {
        // Stored under the task id when the self-test is handed in. Tasks without words, or with
        // blank ones, are left out.
        const answer = learner.testWords?.[taskId]
        return answer ? [{ typeName: '考试简答', title: '<p>用一句话写下今天学到的</p>', answer }] : []
      }),
    }
  },
} satisfies Endpoints
