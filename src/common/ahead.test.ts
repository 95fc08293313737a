import { expect, it, vi } from 'vitest'
import { askAhead } from './ahead'

it('hands what came ahead to whoever asks for it first, and only that', async () => {
  const ask = vi.fn(async (pageNo: number, pageSize: number) => `${pageNo}/${pageSize}`)
  const load = askAhead(ask, 1, 10)
  expect([await load(1, 10), ask.mock.calls.length]).toEqual(['1/10', 1])
  expect([await load(1, 10), ask.mock.calls.length]).toEqual(['1/10', 2])

  const other = askAhead(ask, 1, 10)
  expect(await other(1, 20)).toBe('1/20')
})

it('asks anew for what failed before anybody wanted it', async () => {
  const ask = vi.fn(async () => 'here').mockRejectedValueOnce(new Error('no network'))
  const load = askAhead(ask)
  await Promise.resolve()
  await Promise.resolve()
  expect(await load()).toBe('here')
})
