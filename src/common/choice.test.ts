import { expect, it } from 'vitest'
import { ownWordsOf, withOwnWords } from './choice'

it.each([
  ['其他', '山里的药圃'],
  ['其他职业', '中医（针灸）学徒'],
])('%s keeps its words', (name, words) => {
  const choice = withOwnWords(name, words)
  expect(choice).toMatch(new RegExp(`^${name}（.+）$`))
  expect(withOwnWords(name, ownWordsOf(choice))).toBe(choice)
})

it.each([
  ['针刺（火针）,其他（药浴, 熏洗）', '药浴, 熏洗'],
  ['中医（专长）医师', ''],
  ['其他', ''],
])('finds the own words in %s', (names, words) => expect(ownWordsOf(names)).toBe(words))
