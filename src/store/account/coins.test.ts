import { beforeEach, expect, it, vi } from 'vitest'
import { connectSession } from '@/common/session'
import { shownToast, toast } from '@/platform/dialogs'
import { request } from '@/platform/http'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { actionRewardCoin, countedToday, countToday } from './coins'

vi.mock('@/platform/http', async original => ({ ...await original<object>(), request: vi.fn() }))

connectSession(store)
beforeEach(() => void vi.mocked(request).mockReset())

it.each([
  ['青穹通宝 +5', '青穹通宝 +5'],
  ['', '登录成功'],
  [null, '登录成功'],
])('after a grant that says %j the learner goes on to read %s', async (data, shown) => {
  vi.mocked(request).mockResolvedValue({ data: { code: 200, data }, statusCode: 200 } as any)
  vi.useFakeTimers()
  toast('登录成功')
  await actionRewardCoin({ taskType: 'first_login' })
  expect(shownToast.value).toBe('登录成功')
  vi.advanceTimersByTime(1500)
  expect(shownToast.value).toBe(shown)
  vi.runAllTimers()
  expect(shownToast.value).toBe('')
  vi.useRealTimers()
})

it.each([
  ['only a gateway has answered', { data: '<h1>Bad Gateway</h1>', statusCode: 502 }],
  ['the session was over', { data: { code: 527 }, statusCode: 200 }],
])('asks again for coins when %s', async (_, reply) => {
  vi.mocked(request).mockResolvedValue(reply as any)
  setStorage('9readData', { date: '2024-01-02', time: 300 })
  await actionRewardCoin({ taskType: 'read_article', name: '9readData' })
  expect(getStorage('9readData')).toEqual({ date: '2024-01-02', time: 299, isDue: true })
})

it.each([
  ['a learner who reads in two tabs', 't1', 1],
  ['a guest', '', 0],
])('after five minutes, %s has asked for coins as often as is due', (_, token, times) => {
  vi.mocked(request).mockResolvedValue({ data: { code: 200, data: '' }, statusCode: 200 } as any)
  vi.useFakeTimers()
  Object.assign(store, { token, userBaseInfo: token && { userId: 8 } })
  countToday('read_article', () => 1)
  countToday('read_article', () => 2)
  vi.advanceTimersByTime(400_000)
  expect(request).toHaveBeenCalledTimes(times)
  vi.useRealTimers()
})

it('counts each day for itself, also when midnight passes', () => {
  vi.useFakeTimers({ now: new Date(2024, 0, 2, 23, 58) })
  Object.assign(store, { token: 't1', userBaseInfo: { userId: 11 } })
  countToday('read_article', () => 1)
  vi.advanceTimersByTime(119_000)
  expect(countedToday('read_article').seconds).toBe(119)
  vi.advanceTimersByTime(61_000)
  expect(countedToday('read_article').seconds).toBe(61)
  vi.useRealTimers()
})
