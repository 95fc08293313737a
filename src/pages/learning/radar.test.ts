import { expect, it } from 'vitest'
import { cornersOf } from './radar'

it.each([
  ['goes round from the top', [1, 1, 1, 1], [[0, -10], [10, 0], [0, 10], [-10, 0]]],
  ['ends at the edge', [0.5, 3, -1], [[0, -5], [8.7, 5], [0, 0]]],
  ['has no value where a server gave none, or an axis has no length', [Number.NaN, Infinity], [[0, 0], [0, 10]]],
  ['needs no axes', [], []],
])('%s', (_, values, corners) => {
  expect(cornersOf(values, 10)).toEqual(corners)
})
