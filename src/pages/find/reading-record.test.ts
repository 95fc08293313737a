import { expect, it } from 'vitest'
import { completionOf } from './reading-record'

it.each([
  [0, 800, 2000, 40],
  [0, 812, 3000, 28],
  [1200.4, 799.6, 2000.9, 100],
  [0, 800, 600, 100],
])('scrolled by %d, a window of %d has shown a text of %d to %d %%', (offset, visible, whole, completion) => {
  expect(completionOf(offset, visible, whole)).toBe(completion)
})
