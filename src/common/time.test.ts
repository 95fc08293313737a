import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { clockText, countdownText, readTime, time3, timeDigits, timeText } from './time'

// far enough from Greenwich for another date in the morning
beforeEach(() => void vi.stubEnv('TZ', 'Asia/Shanghai'))
afterEach(() => void vi.unstubAllEnvs())

it('writes moments in local time', () => {
  const morning = Date.UTC(2026, 1, 28, 23, 5, 9)
  expect([time3(morning), timeDigits(morning), clockText(morning)]).toEqual(['2026-03-01 07:05:09', '20260301070509', '07:05'])
})

it.each([
  ['2026-03-01 07:05:09', '2026-03-01 07:05:09'],
  ['2026/03/01 07:05', '2026-03-01 07:05:00'],
  ['2026-03-01', '2026-03-01 00:00:00'],
  ['2026.03.01', '2026-03-01 00:00:00'],
  ['2026-02-28T23:05:09Z', '2026-03-01 07:05:09'],
])('reads "%s" as %s', (text, local) => {
  expect(time3(readTime(text))).toBe(local)
})

it.each([undefined, null, '', '待定'])('finds no moment in %j', (text) => {
  expect(readTime(text)).toBeNaN()
})

it.each([[5.7, '00:00:05', '00:05'], [60, '00:01:00', '01:00'], [3725, '01:02:05', '01:02:05']])('writes %d seconds', (seconds, position, countdown) => {
  expect([timeText(seconds), countdownText(seconds)]).toEqual([position, countdown])
})
