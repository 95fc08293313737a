import { expect, it } from 'vitest'
import { setStorage } from '@/platform/storage'
import { store } from '@/store'
import { fitLines } from './geometry'
import { offsetOf, stepOfDrag, stepOfTap } from './page-motion'
import { findChapter, findPlace, fractionOf, keepPlace, pageAt, percentOf } from './place'

it.each([
  // whole lines that begin on the screen's dots, in as much room as there is
  [{ height: 700, fontSize: 20, lineHeight: 1.5, pixelRatio: 3 }, 30, 690],
  [{ height: 774, fontSize: 24, lineHeight: 1.8, pixelRatio: 1 }, 43, 774],
  [{ height: 774, fontSize: 24, lineHeight: 1.8, pixelRatio: 2.75 }, 118 / 2.75, 18 * 118 / 2.75],
  // the space below the last line may reach into the margin
  [{ height: 700, fontSize: 28, lineHeight: 2.1, pixelRatio: 2 }, 58.5, 702],
])('fits lines into %o', (room, step, height) => {
  const fitted = fitLines({ width: 390, ...room })
  expect([fitted.step, fitted.height, fitted.width]).toEqual([step, expect.closeTo(height), 350])
})

it('finds every page again by how far it is in its chapter', () => {
  for (const pages of [1, 2, 23, 49, 107])
    expect(Array.from({ length: pages }, (_, page) => pageAt(fractionOf(page, pages), pages))).toEqual([...Array.from({ length: pages }).keys()])
  // in another size
  expect(pageAt(fractionOf(5, 11), 15)).toBe(7)
  expect([percentOf(7, 100), percentOf(2, 3), percentOf(1, 3), percentOf(3, 3)]).toEqual([7, 66.67, 33.34, 100])
})

it.each([
  ['where it stands now', { materialId: 12, chapterIndex: 0 }, 2],
  ['where it stood, when it is gone', { materialId: 99, chapterIndex: 1 }, 1],
  ['at no place, when the book is shorter now', { materialId: 99, chapterIndex: 7 }, undefined],
  ['at the beginning, when it was never read', {}, 0],
])('finds a chapter %s', (_, place, position) => {
  expect(findChapter([{ materialId: 10 }, { materialId: 11 }, { materialId: '12' }], place)).toBe(position)
})

it('leaves each reader of a phone where they were in a book', () => {
  const signIn = (userId: number) => (store.userBaseInfo = { userId, alias: '', face: '', phone: '' })
  const chapterOf = (userId: number) => signIn(userId) && findPlace('1')?.chapterIndex
  const place = { bookId: '1', progress: 0, materialId: 2, articleId: 3, completion: 50 }
  // of an earlier version
  setStorage('history', [{ ...place, chapterIndex: 3 }])
  expect(chapterOf(9)).toBe(3)
  keepPlace({ ...place, chapterIndex: 4 }, '四', 9)
  expect(chapterOf(10)).toBe(undefined)
  keepPlace({ ...place, chapterIndex: 1 }, '一', 9)
  expect([9, 10].map(chapterOf)).toEqual([4, 1])
  // what a guest has read since is for those who have not been in the book
  store.userBaseInfo = ''
  keepPlace({ ...place, chapterIndex: 2 }, '二', 9)
  expect([9, 11].map(chapterOf)).toEqual([4, 2])
})

it.each([
  // cover: the upper page moves
  [0, 0, [-1, 0, 0]],
  [0, -0.3, [-1, -0.3, 0]],
  [0, 0.3, [-0.7, 0, 0]],
  // a strip of pages
  [1, -0.3, [-1.3, -0.3, 0.7]],
  [2, 0.3, [-0.7, 0.3, 1.3]],
])('moves pages of type %i by %d', (type, dragged, offsets) => {
  expect(([-1, 0, 1] as const).map(place => offsetOf(place, type, dragged))).toEqual(offsets.map(offset => expect.closeTo(offset)))
})

it('turns by where a tap is, and by where a finger moves last', () => {
  expect([0.2, 1 / 3, 0.5, 2 / 3, 0.9].map(stepOfTap)).toEqual([-1, undefined, undefined, undefined, 1])
  expect([stepOfDrag(1, -4), stepOfDrag(1, 4), stepOfDrag(-1, 4), stepOfDrag(-1, -4)]).toEqual([1, undefined, -1, undefined])
})
