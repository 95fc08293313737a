import type { DeliveryAddress } from './address'
import { expect, it } from 'vitest'
import { findChosen } from './address'

const home = { id: 1, addr: '柳荫街二十四号' } as DeliveryAddress
const work = { id: 2, addr: '药市口三号' } as DeliveryAddress

it.each([
  ['nothing chosen yet', [home, work], null, home],
  ['a choice that still stands', [home, work], work, work],
  ['a choice that was edited', [home, { ...work, addr: '药市口五号' }], work, { ...work, addr: '药市口五号' }],
  ['a choice that was deleted', [home], work, home],
  ['an empty book', [], work, null],
])('%s', (_, book, chosen, expected) => {
  expect(findChosen(book, chosen)).toEqual(expected)
})

it('can leave a deleted choice without a successor', () => {
  expect(findChosen([home], work, null)).toBeNull()
})
