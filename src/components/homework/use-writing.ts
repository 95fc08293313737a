import type { HomeworkIds, HomeworkKind, HomeworkQuestion } from './kinds'
import type { Answers } from './operations'
import type { Id } from '@/common/contents'
import type { HomeworkAnswer } from '@/store/learning/homework'
import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { isSame } from '@/common/contents'
import { plainText } from '@/common/plain-text'
import { isRefusal, listOf } from '@/common/reply'
import { server } from '@/common/server'
import { time3 } from '@/common/time'
import { toast } from '@/platform/dialogs'
import { HttpFailure, transferFailures } from '@/platform/http'
import { getNetworkState } from '@/platform/network'
import { store } from '@/store'
import { findHandedIn, openHomework } from '@/store/learning/homework'
import { homeworkKinds, placeOf } from './kinds'
import { useHomework } from './use-homework'

/** How much there is to read in an answer, without its line breaks. */
export const lengthOf = (html: string) => [...plainText(html).replaceAll('\n', '')].length

export const leastLength = ({ wordNumber }: HomeworkQuestion) => Math.max(0, Number(wordNumber) || 0)

/** What an answer lacks, as it is told under its question. */
function tipFor(question: HomeworkQuestion, value: string) {
  const least = leastLength(question)
  if (lengthOf(value) >= Math.max(1, least))
    return ''
  return least ? `请输入您的答案，不少于${least}个字` : '请输入您的答案'
}

/** A question with what is written for it. */
export interface WrittenQuestion extends HomeworkAnswer {
  question: HomeworkQuestion
  /** What the answer lacks. */
  tips: string
}

/** A homework that is being written: its questions with the answers, and the way to hand it in. */
export function useWriting(name: HomeworkKind) {
  const kind = homeworkKinds[name]
  let homework: ReturnType<typeof openHomework>
  let taskEnterTime: string | undefined
  const title = ref<string | undefined>()
  /** What is being waited for, after "提交". */
  const phase = ref<'uploading' | 'sending'>()
  const outcome = ref<'success' | 'failure'>()
  const userWeekHomeworkId = ref<Id>('')

  const { ids, isGuest, toLogin, sheet } = useHomework(name, async (ids) => {
    const place = placeOf(name, ids)
    homework = openHomework({
      place,
      olderKey: ids.trainingCampId + ids.trainingCampContentId,
      upload: kind.upload,
    })
    // the homework was handed in a moment ago, and the page left
    const underWay = homework.underWay()
    if (underWay)
      follow(underWay)
    const arrived = Promise.resolve(underWay ? undefined : findHandedIn(place) ?? homework.findSent(isNeeded => findSent(ids, isNeeded)))
    arrived.then(id => id && succeed(id), () => {})
    const [reply] = await Promise.all([
      server[kind.list]({ token: store.token, ...ids }),
      // a slow answer keeps nobody from the questions, and takes their place later while nothing is written
      Promise.race([arrived, promiseTimeout(1500)]),
    ])
    if (!reply)
      return
    title.value = kind.title ?? reply.contentTitle
    taskEnterTime = kind.isForLearners ? time3() : undefined
    const questions = listOf(reply.list)
    return homework.open(questions).map((answer, index) => ({ ...answer, question: questions[index]!, tips: '' }))
  })

  function checkAnswer(written: WrittenQuestion) {
    written.tips = tipFor(written.question, written.answer.value)
  }

  /** The first question without a sufficient answer. All of them say what they lack. */
  function findMissing() {
    sheet.data!.forEach(checkAnswer)
    return sheet.data!.find(({ tips }) => tips)
  }

  async function findUnstored() {
    const areStored = await Promise.all(sheet.data!.map(({ pictures }) => pictures.areStored()))
    return sheet.data![areStored.indexOf(false)]
  }

  const readAnswers = () => JSON.stringify(sheet.data!.map(({ answer, pictures }) => [answer.value, pictures.names()]))

  /** "提交" and "重新提交"; a second tap changes nothing. Gives the question that is in the way, if there is one. */
  async function add(): Promise<WrittenQuestion | undefined> {
    if (phase.value || !sheet.data?.length)
      return
    phase.value = 'uploading'
    const confirmed = readAnswers()
    const obstacle = findMissing() ?? await findUnstored() ?? findMissing()
    phase.value = undefined
    if (obstacle)
      outcome.value = undefined
    // answers can be changed while pictures are on their way, but never again once they are handed in
    else if (readAnswers() === confirmed)
      await follow(handIn())
    else
      toast('作业有改动，改好后请再提交')
    return obstacle
  }

  async function handIn() {
    const answerList = sheet.data!.map(({ question, answer }) => ({ problemId: question.id, answer: answer.value, imageList: [...answer.images] }))
    if ((await getNetworkState()).type === 'none')
      throw new HttpFailure({ errMsg: transferFailures.unreachable })
    return homework.handIn(() => send(answerList), isNeeded => findSent(ids, isNeeded))
  }

  async function send(answerList: Answers['answerList']) {
    const handedIn = await server[kind.submit]({
      token: store.token,
      ...ids,
      taskEnterTime,
      questionHomeworkId: sheet.data![0]!.question.questionHomeworkId,
      answerList,
    })
    // the homework has been taken, even if the reply says no more
    return handedIn?.id ?? ''
  }

  async function findSent(ids: HomeworkIds, isNeeded: boolean): Promise<Id | null | undefined> {
    // the school has no such list
    if (name === 'school')
      return
    const week = await server.getWeekTaskList({ token: store.token, ...ids }, { says: isNeeded ? undefined : 'nothing' }).catch((failure) => {
      if (isNeeded && !isRefusal(failure))
        throw failure
    })
    return week && isSame(week.weekHomeworkFinish ?? '', 1) ? week.userWeekHomeworkId : undefined
  }

  function succeed(id: Id) {
    userWeekHomeworkId.value = id
    outcome.value = 'success'
  }

  /** "返回修改". What has arrived after all cannot be changed any more. */
  async function edit() {
    phase.value = 'sending'
    const arrived = await homework.findSent(isNeeded => findSent(ids, isNeeded)).finally(() => (phase.value = undefined))
    if (arrived)
      succeed(arrived)
    else
      outcome.value = undefined
  }

  async function follow(submission: Promise<Id>) {
    phase.value = 'sending'
    try {
      succeed(await submission)
    }
    catch (failure) {
      failure instanceof HttpFailure || console.error(failure)
      outcome.value = 'failure'
    }
    phase.value = undefined
  }

  function save() {
    if (homework.save())
      toast('保存成功')
  }

  return { isGuest, toLogin, sheet, title, phase, outcome, userWeekHomeworkId, checkAnswer, save, add, edit }
}
