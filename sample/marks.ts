import type { Learner } from './server.ts'
import { Refusal } from './server.ts'

/** Whether a learner liked or collected something, in the servers' way: 0 is yes, 1 is no. */
export function markOf({ marks }: Learner, thing: string): number {
  return marks?.[thing] ?? 1
}

export function setMark(learner: Learner, thing: string, status: number) {
  if (!learner.token)
    throw new Refusal(527, '请先登录')
  learner.marks = { ...learner.marks, [thing]: status }
}

/** How many like something that `others` like already. */
export function countMarks(learner: Learner, thing: string, others: number) {
  return others + (markOf(learner, thing) === 0 ? 1 : 0)
}

/** How many lessons a learner has collected. */
export function countCollected({ marks = {} }: Learner) {
  return Object.keys(marks).filter(thing => /^course-\d+$/.test(thing) && marks[thing] === 0).length
}
