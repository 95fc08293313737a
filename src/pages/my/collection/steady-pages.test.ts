import { expect, it } from 'vitest'
import { steadyPages } from './steady-pages'

const numbers = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

/** A server with 25 rows in pages of 5. After the second page, its list becomes what `change` makes of it. */
async function read(change: (rows: number[]) => number[]) {
  let rows = numbers(1, 25)
  const shown: number[] = []
  const asked: number[] = []
  const load = steadyPages(async (pageNo, pageSize) => {
    asked.push(pageNo)
    return { records: rows.slice((pageNo - 1) * pageSize, pageNo * pageSize), total: rows.length, pages: Math.ceil(rows.length / pageSize), current: pageNo }
  }, () => shown, row => row)
  for (let pageNo = 1, pages = 2; pageNo <= pages; pageNo++) {
    if (pageNo === 3)
      rows = change(rows)
    const page = await load(pageNo, 5)
    shown.push(...page.records)
    pages = page.pages
  }
  return { shown, asked }
}

it.each<[string, (rows: number[]) => number[], number[], number[]]>([
  ['stays', rows => rows, numbers(1, 25), [1, 2, 3, 4, 5]],
  ['loses a row', rows => rows.filter(row => row !== 3), numbers(1, 25), [1, 2, 3, 2, 4, 5]],
  ['loses more than a page', rows => rows.slice(7), numbers(1, 25), [1, 2, 3, 1, 2, 4]],
  ['loses all but what is shown', rows => rows.slice(0, 10), numbers(1, 10), [1, 2, 3, 1, 2]],
  ['gets a row', rows => [0, ...rows], numbers(1, 25), [1, 2, 3, 4, 5, 6]],
])('a list that %s is read without gaps or repeats', async (_, change, shown, asked) => {
  expect(await read(change)).toEqual({ shown, asked })
})
