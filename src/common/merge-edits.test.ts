import { expect, it } from 'vitest'
import { mergeEdits, omitEdits } from './merge-edits'

const loaded = { name: '小荷', sex: '', city: '北京市', cityId: '110100' }
const there = { city: '天津市', cityId: '120100' }

it.each([
  ['nothing', {}, { name: '半夏' }, { name: '半夏' }],
  ['something else than there', { sex: '女' }, { name: '半夏' }, { name: '半夏', sex: '女' }],
  ['the same as there', { name: '当归' }, { name: '半夏' }, { name: '当归' }],
  ['one of two fields that go together', { cityId: '110101' }, there, { cityId: '110101' }],
  ['something beside two fields that go together', { name: '当归' }, there, { ...there, name: '当归' }],
  ['something back to nothing', { name: '' }, { name: '半夏', ...there }, { name: '', ...there }],
])('who changes %s on this phone', (_, here, there, merged) => {
  const versions = { loaded, edited: { ...loaded, ...here }, stored: { ...loaded, ...there, seenAt: 1 } }
  expect(mergeEdits(versions, [['city', 'cityId']])).toEqual({ ...loaded, ...merged })
})

it('sends a field again that is changed back after its change was sent', () => {
  const sent = { ...loaded, name: '半夏' }
  expect(mergeEdits({ loaded: omitEdits(loaded, sent), edited: loaded, stored: { ...sent, sex: '女' } })).toEqual({ ...loaded, sex: '女' })
})
