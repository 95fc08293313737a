import type { Learner } from './server.ts'
import { isRegular } from './profile.ts'
import { Refusal } from './server.ts'

/** What somebody who has been here for long has collected, the latest last. */
const pastMarks = [
  ...[3, 5, 7, 9, 12, 14, 16, 18, 20, 23, 25, 27, 4].map(id => `collected-0-${id}`),
  ...[1, 3].map(id => `collected-4-${id}`),
  ...[201, 705, 101].map(id => `collected-5-${id}`),
  ...[2, 1].map(id => `collected-6-${id}`),
  ...['1-1001', '5-5001', '6-6001', '4-4001', '2-2001', '3-3001'].map(entry => `knowledge-${entry}-collect`),
  ...[2001, 1901, 1903, 1802, 1003].map(id => `course-${id}`),
  ...[9, 1].map(id => `secret-collected-${id}`),
]

function marksOf(learner: Learner): Record<string, number> {
  return learner.marks ??= Object.fromEntries(isRegular(learner) ? pastMarks.map(thing => [thing, 0]) : [])
}

/** Whether a learner liked or collected something, in the servers' way: 0 is yes, 1 is no. */
export function markOf(learner: Learner, thing: string): number {
  return marksOf(learner)[thing] ?? 1
}

export function setMark(learner: Learner, thing: string, status: number) {
  if (!learner.token)
    throw new Refusal(527, '请先登录')
  const marks = marksOf(learner)
  // the latest mark stands last
  delete marks[thing]
  marks[thing] = status
}

/** How many like something that `others` like already. */
export function countMarks(learner: Learner, thing: string, others: number) {
  return others + (markOf(learner, thing) === 0 ? 1 : 0)
}

/** How many lessons a learner has collected. */
export const countCollected = (learner: Learner) => collectedBy(learner, /^(?:course|material)-\d+$/).length

/** What a learner has collected whose marks are called like this, the latest first: the parts of each name. */
export function collectedBy(learner: Learner, name: RegExp): string[][] {
  if (!learner.token)
    throw new Refusal(527, '请先登录')
  const marks = marksOf(learner)
  return Object.keys(marks).reverse().flatMap(thing => marks[thing] === 0 ? [thing.match(name)?.slice(1)].filter(parts => parts !== undefined) : [])
}
