import { beforeEach, expect, it } from 'vitest'
import { getStorage, setStorage } from '@/platform/storage'
import { useKeywordHistory } from './keyword-history'

beforeEach(() => localStorage.clear())

it.each([
  ['a new word first', ['乙', '甲'], '丙', ['丙', '乙', '甲']],
  ['a known one where it was', ['乙', '甲'], '甲', ['乙', '甲']],
  ['no more than five', ['五', '四', '三', '二', '一'], '六', ['六', '五', '四', '三', '二']],
  ['what can be read of the storage', { 甲: 1 }, '乙', ['乙']],
])('keeps %s', (_, kept, word, expected) => {
  setStorage('bookSearchRecords', kept)
  const { words, add } = useKeywordHistory('bookSearchRecords')
  add(word)
  expect(words.value).toEqual(expected)
  expect(useKeywordHistory('bookSearchRecords').words.value).toEqual(expected)
})

it('leaves the words of other tabs as they are by now', () => {
  const [first, last] = [0, 2].map(tab => useKeywordHistory('findSearchRecords', { tab, tabs: 3 })) as [ReturnType<typeof useKeywordHistory>, ReturnType<typeof useKeywordHistory>]
  first.add('甲')
  last.add('乙')
  expect(getStorage('findSearchRecords')).toEqual([['甲'], [], ['乙']])
  first.clear()
  expect(getStorage('findSearchRecords')).toEqual([[], [], ['乙']])
})
