import { expect, it } from 'vitest'
import { homeworkStep } from './week-homework'

const written = { weekHomeworkStatus: 1, weekHomeworkFinish: 1 }
const waiting = '已收到您的作业，将会尽快为您批改，请您耐心等待喔～'
const read = '助教已为您批改，点击查看详情吧！'

it.each([
  ['comes later', { weekHomeworkStatus: 0, weekHomeworkFinish: 0, weekHomeworkDesc: '写一味药' }, '写一味药', ['作业还未发布']],
  ['was missed', { weekHomeworkStatus: 1, weekHomeworkFinish: 2 }, '您未在规定时间内提交作业，不可查看具体内容', ['作业已逾期']],
  ['can be written', { weekHomeworkStatus: 1, weekHomeworkFinish: 0 }, '作业已发布，请您在本周内（下周一前）完成作业', ['去写作业']],
  ['is handed in', written, waiting, ['作业已提交']],
  ['is handed in, and others can be read', { ...written, otherHomework: 1 }, waiting, ['作业已提交', true]],
  ['was read by an assistant', { ...written, isCorrect: 1, otherHomework: 0 }, read, ['我的助教点评']],
  ['was read, and others can be, too', { ...written, isCorrect: 1, otherHomework: 1 }, read, ['我的助教点评', true]],
  ['is in a state that nobody knows', { weekHomeworkStatus: 3, weekHomeworkFinish: 0 }, undefined, []],
])('homework that %s says so', (_, homework, text, controls) => {
  const step = homeworkStep(homework)
  expect(step?.text).toBe(text)
  expect([step?.label ?? step?.own, step?.hasOthers].filter(Boolean)).toEqual(controls)
})
