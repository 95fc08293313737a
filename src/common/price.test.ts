import { expect, it } from 'vitest'
import { difference, writePrice } from './price'

it.each([
  [19.9, 5, 14.9],
  [0.3, 0.1, 0.2],
  [1.1, 1.1, 0],
  [100, 0.07, 99.93],
  [19.9, 30, 0],
])('%d less %d leaves %d', (price, off, left) => {
  expect(difference(price, off)).toBe(left)
})

it.each([
  [198, '198'],
  ['19.90', '19.9'],
  [0, '0'],
  [0.1 + 0.2, '0.3'],
  [undefined, ''],
  ['', ''],
])('%j is written "%s"', (price, text) => {
  expect(writePrice(price)).toBe(text)
})
