import { expect, it } from 'vitest'
import { sizeText, spaceText } from './size'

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

it.each([
  [0, '0B'],
  [102, '102B'],
  [103, '0.10KB'],
  [1024, '1KB'],
  [1536, '1.50KB'],
  [104_857, '102.40KB'],
  [104_858, '0.10MB'],
  [1_048_576, '1MB'],
  [3 * 1024 ** 3, '3GB'],
])('writes a download of %d bytes as %s', (bytes, text) => {
  expect(spaceText(bytes)).toBe(text)
})
