import type { Learner } from '../server.ts'
import type { Camp } from './camps.ts'
import type { Period, Task } from './periods.ts'
import { addCoins } from '../coins.ts'
import { studyBy } from '../study.ts'
import { findCamp, findPeriod, findTask, periodsOf, stageOf, tasksOf } from './periods.ts'

interface Membership {
  /** When the learner joined. */
  since: number
}

interface End {
  at: number
  /** What a test was worth. */
  score?: number
}

const memberships = (learner: Learner): Record<number, Membership> => learner.camps ??= {}
const ends = (learner: Learner): Record<number, End> => learner.campTasks ??= {}

export function membershipOf(camp: Camp, learner: Learner): Membership | undefined {
  return memberships(learner)[camp.id] ?? (camp.isSchool ? { since: 0 } : undefined)
}

/** Signs a learner up. With `isEarly`, as if on the first day: what has passed was missed then. */
export function join(camp: Camp, learner: Learner, isEarly = false) {
  memberships(learner)[camp.id] = { since: isEarly ? periodsOf(camp)[0]!.start.valueOf() : Date.now() }
}

const isArticle = ({ conType }: Task) => conType === 0 || conType === 8

const campOf = ({ taskId }: Task) => findCamp(Math.floor(taskId / 10_000))

/** Nobody reports the end of reading: an article is done once it was read to its end on time. */
function readingEnd(task: Task, learner: Learner): End | undefined {
  const { start, end } = findPeriod(Math.floor(task.taskId / 100))
  const since = membershipOf(campOf(task), learner)?.since ?? Infinity
  const at = studyBy(learner).ends[task.conId]?.find(at => at >= Math.max(since, start.valueOf()) && at < end.valueOf())
  return at ? { at } : undefined
}

/** When and how a learner finished a task. */
export function endOf(task: Task, learner: Learner): End | undefined {
  return ends(learner)[task.taskId] ?? (task.kind === 'lesson' && isArticle(task) ? readingEnd(task, learner) : undefined)
}

/** Says whether the learner had such a task. */
export function finishTask(taskId: number | string, learner: Learner, { conId, score }: { conId?: number | string, score?: number } = {}) {
  const task = findTask(taskId)
  // any video of an album will do
  const isOther = conId && task && Number(conId) !== task.conId && task.conType !== 7
  if (!learner.token || !task || isOther || !membershipOf(campOf(task), learner))
    return false
  ends(learner)[task.taskId] ??= { at: Date.now(), score }
  return true
}

/** When everything that a day or week asks for was done. */
export function finishOf(period: Period, learner: Learner): number | undefined {
  const times = tasksOf(period).map(task => endOf(task, learner)?.at)
  return times.every(at => at !== undefined) ? Math.max(...times) : undefined
}

/** What a finished day or week of a camp gives. Classes of the private school count points instead. */
export const coinsFor = ({ type, isSchool }: Camp) => isSchool ? 0 : type ? 30 : 5

/** Gives the coins of a day or week, once it is finished. */
export function payFinished(camp: Camp, period: Period, learner: Learner) {
  const paid: number[] = learner.campCoins ??= []
  if (paid.includes(period.id) || !finishOf(period, learner))
    return
  paid.push(period.id)
  addCoins(learner, coinsFor(camp), `训练营任务：${camp.theme}`)
}

/** A learner who misses three days in a row, or a whole week, leaves the camp. Gives the first day or week without them. */
export function removalOf(camp: Camp, learner: Learner) {
  const { since } = membershipOf(camp, learner) ?? { since: Infinity }
  let missed = 0
  const index = periodsOf(camp).findIndex((period) => {
    if (missed === (camp.type ? 1 : 3))
      return true
    const isMissed = period.isArrive === 1 && since <= period.start.valueOf() && !finishOf(period, learner)
    missed = isMissed ? missed + 1 : 0
    return false
  })
  return camp.isSchool || index < 0 ? Infinity : index
}

/** How a learner stands with a camp. */
export function standingOf(camp: Camp, learner: Learner) {
  const stage = stageOf(camp)
  const isIn = Boolean(membershipOf(camp, learner))
  if (!isIn)
    return stage === 'ended' ? 'over' : camp.isFull ? 'full' : 'open'
  if (stage === 'running' && removalOf(camp, learner) < Infinity)
    return 'removed'
  return ({ waiting: 'signedUp', running: 'active', ended: 'finished' } as const)[stage]
}

export type Standing = ReturnType<typeof standingOf>
