/*
 * Checks joining, finishing, standing and pay in camps against the sample camps themselves, so
 * changing a camp's start, lessons or full flag can change what is expected here. Each test makes
 * its own learners, and the last one moves the clock.
 */
import type { Learner } from '../server.ts'
import dayjs from 'dayjs'
import { afterEach, expect, it, vi } from 'vitest'
import { coinsOf } from '../coins.ts'
import { profileOf } from '../profile.ts'
import study from '../study.ts'
import { camps } from './camps.ts'
import { endOf, finishOf, finishTask, join, payFinished, standingOf } from './learners.ts'
import { currentOf, findCamp, findPeriod, findTask, periodsOf, tasksOf } from './periods.ts'

// Runs after a failed test as well, so a moved clock can't reach the next one.
afterEach(() => vi.useRealTimers())

let count = 0
/**
 * The counter makes each token new: token-991, token-992 and so on.
 */
const newLearner = (): Learner => ({ token: `token-99${++count}` })

it('every task is a lesson that its course has, under a number of its own', () => {
  const ids = camps.flatMap(camp => periodsOf(camp).flatMap(tasksOf)).map(({ taskId }) => taskId)
  expect(new Set(ids).size).toBe(ids.length)
  expect(ids.every(id => findTask(id)?.taskId === id)).toBe(true)
})

it('a task ends for those who have it, and with its own lesson', () => {
  const learner = newLearner()
  const [camp, lesson, article] = [findCamp(2), findTask(20411)!, findTask(20413)!]
  expect(finishTask(lesson.taskId, learner)).toBe(false)
  join(camp, learner)
  // The learner has joined by now, so only the foreign conId can be the reason for false.
  expect(finishTask(lesson.taskId, learner, { conId: article.conId })).toBe(false)
  expect(finishTask(lesson.taskId, learner, { conId: lesson.conId })).toBe(true)
  expect(endOf(lesson, learner)).toBeTruthy()

  // Goes through the study endpoint, to show that playing a lesson ends its task without a call to
  // finishTask. 99 of 100 isn't enough.
  const read = (playProcess: number) => study['/api/data/playProgress']({ ...article, userId: profileOf(learner).userId, playProcess, duration: 100 })
  read(99)
  expect(endOf(article, learner)).toBeUndefined()
  read(100)
  expect(endOf(article, learner)).toBeTruthy()
})

it('a learner stands with each camp as they have dealt with it', () => {
  const [guest, late, early] = [newLearner(), newLearner(), newLearner()]
  // Camp 1 hasn't begun, 2 and 12 are running and 4 is over. Nobody joins 3 or 14.
  for (const id of [1, 2, 4, 12]) {
    join(findCamp(id), late)
    join(findCamp(id), early, true)
  }
  const standings = (learner: Learner) => [1, 2, 3, 4, 12, 14].map(id => standingOf(findCamp(id), learner))
  expect(standings(guest)).toEqual(['open', 'open', 'full', 'over', 'open', 'over'])
  expect(standings(late)).toEqual(['signedUp', 'active', 'full', 'finished', 'active', 'over'])
  expect(standings(early)).toEqual(['signedUp', 'removed', 'full', 'finished', 'removed', 'over'])
})

it('a finished day pays once, and the camp goes on the next day', () => {
  const learner = newLearner()
  const camp = findCamp(2)
  const { id } = currentOf(camp)!
  join(camp, learner)
  tasksOf(currentOf(camp)!).forEach(({ taskId }) => finishTask(taskId, learner))
  const coins = coinsOf(learner)
  // The second round must add nothing, so the total rises by 5, not 10.
  for (let visit = 0; visit < 2; visit++)
    payFinished(camp, currentOf(camp)!, learner)
  expect(coinsOf(learner)).toBe(coins + 5)

  vi.setSystemTime(dayjs().add(1, 'day').toDate())
  expect(currentOf(camp)!.id).toBe(id + 1)
  expect([id, id + 1].map(id => Boolean(finishOf(findPeriod(id), learner)))).toEqual([true, false])
})
