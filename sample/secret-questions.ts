import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { isRegular } from './profile.ts'
import { Refusal } from './server.ts'
import { teachers } from './teachers.ts'

interface Question {
  questionTitle: string
  time: string
  isAdopted?: true
  /** An entry of the 秘典 library, or a text. */
  answer?: { secretId: number, secretName: string, teacher: string } | string
}

/** One with each kind of answer, as who has been here for long has asked them. */
function pastQuestions(): Question[] {
  return [
    { questionTitle: '方子里写“炙甘草”，药房给的是“甘草”，要不要回去换？', time: dayjs().subtract(2, 'day').hour(21).minute(7).format() },
    { questionTitle: '川贝和浙贝到底差在哪？药店说可以换着用，我没敢买', time: dayjs().subtract(26, 'day').hour(12).minute(40).format(), isAdopted: true, answer: { secretId: 3, secretName: '川贝和浙贝，差一个字能不能换', teacher: '林素芬' } },
    { questionTitle: '病人问我“要吃几副才好”，每次都不知道怎么答', time: dayjs().subtract(41, 'day').hour(23).minute(15).format(), isAdopted: true, answer: '这个问题好几位同学都问过，已经转给宋立新老师，下个月的答疑里会讲。老师先留了一句：别报数目，告诉他哪天回来复诊、到时候看什么。' },
    { questionTitle: '能不能讲讲我家附近哪家医馆好', time: dayjs().subtract(60, 'day').hour(9).minute(3).format(), answer: '谢谢您的提问。秘典只谈学问，不介绍医馆和医生。看病可以先到正规医院的中医科。' },
  ]
}

/** The latest first. */
const questionsOf = (learner: Learner): Question[] => learner.questions ??= isRegular(learner) ? pastQuestions() : []

function toAnswer(answer: Question['answer']) {
  if (typeof answer !== 'object')
    return { isMatch: answer ? 1 : 0, replyWay: 2, replyContent: answer }
  const { name, position, photo } = teachers.find(({ name }) => name === answer.teacher)!
  return { isMatch: 1, replyWay: 1, secretId: answer.secretId, secretName: answer.secretName, teacherName: name, position, headPortrait: photo }
}

export default {
  '/api/secret/secretUserQuestion': ({ token, questionTitle, questionDesc }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    if (!questionTitle || !questionDesc || questionTitle.length > 50 || questionDesc.length > 200)
      throw new Refusal(1001, '请把标题和描述写完整')
    questionsOf(learner).unshift({ questionTitle, time: dayjs().format() })
  },
  '/api/secret/selectSecretUserQuestionList': ({ token, isAdopt }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    return questionsOf(learner)
      .filter(({ isAdopted }) => isAdopt === '' || Boolean(isAdopted) === Boolean(isAdopt))
      .map(({ questionTitle, time, answer }) => ({ questionTime: dayjs(time).format('YYYY-MM-DD HH:mm:ss'), questionTitle, ...toAnswer(answer) }))
  },
} satisfies Endpoints
