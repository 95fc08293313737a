import { expect, it } from 'vitest'
import { longestDay } from './week'

const week = (...minutes: number[]) => minutes.map((totalReadTime, index) => ({ totalReadTime, weekendTime: `${index + 1}日`, weekendDay: '一二三四五六日'[index]! }))

it('finds the day with most reading, the first of several', () => {
  expect(longestDay(week(0, 15, 40, 40, 10, 0, 5))?.weekendDay).toBe('三')
  expect([longestDay(week(0, 0, 0, 0, 0, 0, 0)), longestDay([])]).toEqual([undefined, undefined])
})
