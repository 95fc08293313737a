import { expect, it } from 'vitest'
import { heardPart } from './heard-part'

it.each([
  [0, 0, 0],
  [12, 0, 0],
  [45.678, 100, 45],
  [98.99, 100, 98],
  [98.996, 100, 100],
  [100, 100, 100],
])('%d of %d seconds are %d percent', (position, length, percent) => {
  expect(heardPart(position, length)).toBe(percent)
})
