import type { LiveComment } from './discussion'
import type { ChatMessage } from '@/platform/live-chat'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { flightOf, useBullets } from './bullets'
import { deletedBy } from './discussion'
import { canEnter } from './live-session'

vi.mock('@/platform/audio')

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

const [start, end] = ['2026-03-01 20:00:00', '2026-03-01 21:30:00']

it.each([
  ['2026-03-01 19:29:59', undefined, false],
  ['2026-03-01 19:30:00', undefined, true],
  ['2026-03-01 19:57:59', 2, false],
  ['2026-03-01 19:58:00', 2, true],
  ['2026-03-01 21:30:00', undefined, true],
  ['2026-03-01 21:30:01', undefined, false],
])('at %s, with %s minutes before, a lesson can be entered: %s', (now, minutes, canBe) => {
  vi.setSystemTime(new Date(now))
  expect(canEnter(start, end, minutes)).toBe(canBe)
  expect([canEnter(undefined, end, minutes), canEnter(start, 'soon', minutes)]).toEqual([false, false])
})

it.each([
  ['我：好的', 7.312, 1888],
  ['我：👍', 7.056, 1632],
  ['', 6.288, 864],
])('"%s" flies for %d seconds and holds its lane for %d milliseconds', (text, duration, hold) => {
  expect(flightOf(text)).toMatchObject({ duration, hold })
})

const comment = (id: number, text = '好的') => ({ id, user: '我', text }) as LiveComment

/** The bullets of a room, and which of them are in the air. */
function open() {
  const scope = effectScope()
  const bullets = scope.run(useBullets)!
  bullets.toggleDanmaku()
  return { scope, bullets, flying: () => bullets.danmakuItems.map(({ id }) => id) }
}

it('starts one comment in each lane, and the next when a lane is free', () => {
  const { bullets, flying } = open()
  for (let id = 1; id <= 5; id++)
    bullets.enqueueDanmaku(comment(id))
  expect(bullets.danmakuItems.map(({ lane }) => lane).sort()).toEqual([0, 1, 2, 3])
  vi.advanceTimersByTime(1887)
  expect(flying()).toEqual([1, 2, 3, 4])
  vi.advanceTimersByTime(1)
  expect(flying()).toEqual([1, 2, 3, 4, 5])
  vi.advanceTimersByTime(7612 - 1888)
  expect(flying()).toEqual([5])
})

it('lets only the newest twenty wait', () => {
  const { bullets, flying } = open()
  for (let id = 1; id <= 100; id++)
    bullets.enqueueDanmaku(comment(id))
  vi.advanceTimersByTime(1888)
  expect(flying()).toEqual([1, 2, 3, 4, 81, 82, 83, 84])
  // five rounds of four, and all of them have landed
  vi.advanceTimersByTime(5 * 1888 + 7612)
  expect([flying(), vi.getTimerCount()]).toEqual([[], 0])
})

it('lets nobody keep a lane for minutes', () => {
  const { bullets } = open()
  bullets.enqueueDanmaku(comment(1, '长'.repeat(5000)))
  expect(bullets.danmakuItems[0]!.duration).toBeLessThan(40)
})

it('flies nothing that came while it was off, and leaves no timer behind', () => {
  const { scope, bullets, flying } = open()
  for (let id = 1; id <= 6; id++)
    bullets.enqueueDanmaku(comment(id))
  bullets.toggleDanmaku()
  expect([flying(), vi.getTimerCount()]).toEqual([[], 0])
  bullets.enqueueDanmaku(comment(7))
  bullets.toggleDanmaku()
  bullets.enqueueDanmaku(comment(8))
  expect(flying()).toEqual([8])
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})

const notice = (data: string, from = 'host'): ChatMessage => ({ group: 'room', type: 'TIMCustomElem', payload: { data }, sequence: 9, time: 0, from })

it.each([
  ['{"data":{"msgSeq":57}}', 'host', 'host, helper', 57],
  ['{"data":{"msgSeq":"57"}}', 'helper', 'host, helper', '57'],
  ['{"data":{"msgSeq":57}}', 'anybody', 'host, helper', undefined],
  ['{"data":{"msgSeq":57}}', 'anybody', '', 57],
  ['{"data":null}', 'host', 'host', undefined],
  ['null', 'host', 'host', undefined],
  ['57 is bad', 'host', 'host', undefined],
])('the notice %s of %s, where "%s" may delete, deletes %s', (data, from, moderators, deleted) => {
  expect(deletedBy(notice(data, from), moderators)).toBe(deleted)
})
