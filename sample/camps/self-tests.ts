/*
 * Runs the self-tests as small web pages outside the app's own interface. An address is made for a
 * test and a learner, with a random key under which a pair of functions is kept: one reads the
 * result, the other records it. The page finds the test by that key and needs to know nothing of
 * camps or lessons. Tests of a camp day record into the learner's tasks, while those of a lesson
 * keep a count and the best score.
 */
import type { Learner, Streams } from '../server.ts'
import type { Question } from './questions.ts'
import { randomUUID } from 'node:crypto'
import { Refusal } from '../server.ts'
import { endOf, finishTask } from './learners.ts'
import { findTask } from './periods.ts'
import { questions } from './questions.ts'

interface SelfTest {
  title: string
  courseId: number
  /** The result, once it was handed in. */
  score: () => number | undefined
  /**
   * Takes a score from 0 to 100, and the learner's own sentence if there was one.
   */
  handIn: (score: number, words?: string) => void
}

/** The tests by the keys in their addresses. The outside service knows a test and its learner by the address alone. */
const tests = new Map<string, SelfTest>()

function addressOf(test: SelfTest) {
  // Every call makes a new key, and earlier addresses go on working as long as the process runs.
  const key = randomUUID()
  tests.set(key, test)
  return `/sample/self-test?key=${key}`
}

/** The test that a day of a camp asks for. It can be taken once. */
export function testAddress(taskId: number | string, learner: Learner) {
  const task = findTask(taskId)
  if (!task)
    throw new Refusal(1001, '这份自测已经不在了')
  return addressOf({
    title: task.title,
    courseId: task.courseId,
    // Asks the learner's record each time, so every address of the same task shows the same
    // result. A task finished without a score counts as 100, while a score of 0 stays 0.
    score() {
      const end = endOf(task, learner)
      return end && (end.score ?? 100)
    },
    handIn(score, words) {
      // a day's homework shows it again
      learner.testWords = { ...learner.testWords, [task.taskId]: words }
      // Keeps the first end of a task, so handing in again does not change the score.
      finishTask(task.taskId, learner, { score })
    },
  })
}

/** The test of a lesson. Each address is another try. */
export function lessonTest(title: string, courseId: number, learner: Learner) {
  // Belongs to this one address: a new address starts without a result.
  let own: number | undefined
  const { submitNum = 0, totalvalue = 0 } = learner.lessonTest ?? {}
  return {
    name: title,
    submitNum,
    totalvalue,
    activityUrl: addressOf({
      title,
      courseId,
      score: () => own,
      handIn(score) {
        own = score
        // Read again at this moment, since other tries may have been handed in after this address
        // was made. After 60 and then 40 points, submitNum is 2 and totalvalue stays 60.
        const { submitNum = 0, totalvalue = 0 } = learner.lessonTest ?? {}
        learner.lessonTest = { submitNum: submitNum + 1, totalvalue: Math.max(totalvalue, score) }
      },
    }),
  }
}

const style = `body{max-width:600px;margin:auto;padding:8px 20px 40px;color:#2a2420;font:16px/1.7 sans-serif}
h1{font:600 20px/1.5 serif}fieldset{margin:0 0 20px;padding:0;border:0}legend{margin-bottom:4px;font-weight:600}
label{display:block;padding:9px 0;border-bottom:1px solid #e9e3d8}input{margin-right:10px}textarea{display:block;box-sizing:border-box;width:100%;margin:8px 0 14px;font:inherit}p{margin:8px 0;color:#8a5a2b}
button{width:100%;padding:13px;border:0;border-radius:24px;background:#8a5a2b;color:#fff;font-size:16px}`

/** The right answer moves from question to question. */
function showQuestion({ text, choices, reason }: Question, index: number, isDone: boolean) {
  // Sorts by the shifted place, modulo 3. With three choices the right one, place 0, stands second
  // in the first question, third in the next and first in the one after. The value sent is still
  // the original place.
  const rows = choices.map((choice, place) => ({ choice, place })).sort((one, other) => (one.place + index + 1) % 3 - (other.place + index + 1) % 3)
  return `<fieldset${isDone ? ' disabled' : ''}><legend>${index + 1}. ${text}</legend>
    ${rows.map(({ choice, place }) => `<label><input type="radio" name="q${index}" value="${place}" required${isDone && !place ? ' checked' : ''}>${choice}</label>`).join('')}
    ${isDone ? `<p>${reason}</p>` : ''}</fieldset>`
}

const sendTest: Streams[string] = async ({ searchParams }, request, response) => {
  const test = tests.get(searchParams.get('key') ?? '')
  if (!test)
    return response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('这份自测已经不在了')
  // Courses without questions of their own get those of course 2.
  const asked = questions[test.courseId] ?? questions[2]!
  if (request.method === 'POST') {
    let body = ''
    for await (const part of request)
      body += part
    const answers = new URLSearchParams(body)
    // The right choice is always the one with value 0. A question left out gives null and counts
    // as wrong.
    const right = asked.filter((_, index) => answers.get(`q${index}`) === '0').length
    // Two right answers out of three give 67.
    test.handIn(Math.round(right / asked.length * 100), answers.get('words')?.trim())
  }
  // Read after the answers were recorded, so the reply to handing in already shows score and
  // reasons.
  const score = test.score()
  const isDone = score !== undefined
  response.setHeader('Content-Type', 'text/html; charset=utf-8')
  response.end(`<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width"><title>课后自测</title><style>${style}</style>
    <h1>${isDone ? `得分：${score}分` : test.title}</h1>
    <form method="post">${asked.map((question, index) => showQuestion(question, index, isDone)).join('')}${isDone ? '' : '<label>用一句话写下今天学到的<textarea name="words" rows="3"></textarea></label><button>交卷</button>'}</form></html>`)
}

export const testStreams: Streams = { '/self-test': sendTest }
