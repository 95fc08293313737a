import { expect, it } from 'vitest'
import { cutAtKeyword, snippet } from './snippet'

it.each([
  ['begins with the keyword', '麻黄汤与桂枝汤同用，桂枝为君', '桂枝汤同用，', '桂枝汤同用，桂枝为君'],
  ['stays whole without it', '麻黄发汗', '麻黄发汗', '麻黄发汗'],
  ['stays whole where the keyword ends it', '君药是桂枝', '君药是桂枝', '君药是桂枝'],
  ['may repeat the keyword at once', '用桂枝桂枝', '用桂枝桂枝', '桂枝桂枝'],
])('a text that was found %s', (_, text, upToTheNext, all) => {
  expect([snippet(text, '桂枝'), cutAtKeyword(text, '桂枝')]).toEqual([upToTheNext, all])
})

it('a text is whole where nothing was searched for', () => {
  expect([snippet('桂枝汤', ''), cutAtKeyword('桂枝汤', '')]).toEqual(['桂枝汤', '桂枝汤'])
})
