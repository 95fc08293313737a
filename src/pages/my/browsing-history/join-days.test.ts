import { expect, it } from 'vitest'
import { joinDays } from './join-days'

/** A day in short: "D 10:00ab 09:30c" was read at two times. */
function day(text: string) {
  const [viewDate, ...times] = text.split(' ') as [string, ...string[]]
  return { viewDate, listTime: times.map(time => ({ viewDate, viewTime: time.slice(0, 5), listBrowseRecord: [...time.slice(5)].map(id => ({ flag: 0, id, title: id })) })) }
}

it.each([
  ['one time on two pages', ['D 10:00ab', 'D 10:00c 09:30d', 'E 10:00e'], ['D 10:00abc 09:30d', 'E 10:00e']],
  ['one day on three pages', ['D 10:00a', 'D 09:30b', 'D 08:00c'], ['D 10:00a 09:30b 08:00c']],
  ['the same time on another day', ['D 10:00a', 'E 10:00b'], ['D 10:00a', 'E 10:00b']],
])('joins %s', (_, pages, whole) => {
  const days = pages.map(day)
  expect(joinDays(days)).toEqual(whole.map(day))
  // what came from the server stays as it is, to be joined again with the next page
  expect(days).toEqual(pages.map(day))
})
