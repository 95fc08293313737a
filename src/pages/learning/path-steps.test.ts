import { expect, it } from 'vitest'
import { stepsOf } from './path-steps'

const path = (...own: (boolean | number)[]) => own.map((isPay, index) => ({ courseId: index + 1, courseName: '', totalTime: 1, isPay }))
const studied = (...percents: number[]) => percents.map((playProcess, index) => ({ courseId: String(index + 1), title: '', playProcess }))

it.each([
  ['nothing of it yet', path(0, false, 0), [], 0, ['还未加入', '还未加入', '还未加入']],
  ['in the middle of one', path(1, true, 0), studied(100, 38), 1, ['已学完', '已学38%', '还未加入']],
  ['the first done, the next not bought', path(1, 0, 1), studied(100, 0, 12), 1, ['已学完', '还未加入', '已学12%']],
  ['all done', path(1, 1), studied(100, 100), -1, ['已学完', '已学完']],
  ['nobody knows how far', path(1, 0), undefined, -1, ['已加入', '还未加入']],
  ['no courses', [], [], -1, []],
])('a path with %s', (_, courses, progress, next, states) => {
  const steps = stepsOf(courses, () => false, progress)
  expect(steps.findIndex(({ isNext }) => isNext)).toBe(next)
  expect(steps.map(({ state }) => state)).toEqual(states)
})

it('a course that has just been bought is there, whatever the server says', () => {
  expect(stepsOf(path(0, 0), ({ courseId }) => courseId === 2, []).map(({ isOwned }) => isOwned)).toEqual([false, true])
})
