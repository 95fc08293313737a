import { expect, it } from 'vitest'
import { sizeText } from './size'

it.each([
  [0, '0B'],
  [512, '512B'],
  [1023, '1023B'],
  [1024, '1KB'],
  [1536, '1.5KB'],
  [1_048_575, '1023.99KB'],
  [1_048_576, '1M'],
  [1_572_864, '1.5M'],
  [3_221_225_472, '3072M'],
])('writes %d bytes as %s', (bytes, text) => {
  expect(sizeText(bytes)).toBe(text)
})
