import { beforeEach, expect, it, vi } from 'vitest'
import { saveImage } from './database-image'
import { open } from './database-memory'

vi.mock('sql.js/dist/sql-wasm-browser.wasm?url', () => ({ default: 'node_modules/sql.js/dist/sql-wasm.wasm' }))

const stored = vi.hoisted(() => new Map<string, any>())
vi.mock('./database-image', () => ({
  getImage: async (name: string) => stored.get(name)?.image,
  getVersion: async (name: string) => stored.get(name)?.version ?? 0,
  saveImage: vi.fn(async (name: string, image: Uint8Array, version: number) => void stored.set(name, { image, version })),
}))

beforeEach(() => {
  stored.clear()
  vi.mocked(saveImage).mockClear()
  let last = Promise.resolve()
  vi.stubGlobal('navigator', { locks: { request: (_: string, run: () => Promise<void>) => (last = last.then(run)) } })
})

const create = 'CREATE TABLE IF NOT EXISTS lesson (id INTEGER PRIMARY KEY, title TEXT)'
const insert = 'INSERT INTO lesson (title) VALUES (?)'
const titles = async (database: Awaited<ReturnType<typeof open>>) => (await database.select<{ title: string }>('SELECT title FROM lesson ORDER BY id')).map(({ title }) => title)

it('two tabs write into the same database, and it is there after a reload', async () => {
  const [one, other] = [await open('a'), await open('a')]
  await Promise.all([one.execute(create), other.execute(create)])
  await Promise.all(['甲', '丙'].map(title => one.execute(insert, [title])).concat(other.execute(insert, ['"乙\'); DROP TABLE lesson; --'])))
  await other.execute(insert, ['丁'])
  const all = ['甲', '丙', '"乙\'); DROP TABLE lesson; --', '丁']
  expect(await Promise.all([one, other, await open('a')].map(titles))).toEqual([all, all, all])
})

it('what is written at once is stored at once, and a failing statement fails alone', async () => {
  const database = await open('b')
  await database.execute(create)
  vi.mocked(saveImage).mockClear()
  const outcomes = await Promise.allSettled([insert, 'INSERT INTO nowhere VALUES (?)', insert].map(statement => database.execute(statement, ['x'])))
  expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled'])
  expect(await titles(database)).toEqual(['x', 'x'])
  expect(saveImage).toHaveBeenCalledOnce()
})

it('what cannot be stored has not happened', async () => {
  const database = await open('c')
  await database.execute(create)
  vi.mocked(saveImage).mockRejectedValueOnce(new Error('full'))
  await expect(database.execute(insert, ['x'])).rejects.toThrow('full')
  expect(await titles(database)).toEqual([])
  await database.execute(insert, ['y'])
  expect(await titles(database)).toEqual(['y'])
})
