import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { startingPoint } from './playback'
import { placeAt, useWatermark } from './watermark'

vi.mock('@/platform/audio')

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it.each([
  [0, 72, 0],
  [50, 72.04, 50],
  [71.9, 72.04, 71.9],
  [72, 72.04, 0],
  [90, 72.04, 0],
  [-3, 72, 0],
  [Number.NaN, 72, 0],
])('a film left at %d of %d seconds goes on at %d', (seconds, duration, start) => {
  expect(startingPoint(seconds, duration)).toBe(start)
})

it('keeps the whole watermark within the picture', () => {
  expect(placeAt(0, 0)).toEqual({ left: '0%', top: '0%', transform: 'translate(-0%, -0%)' })
  expect(placeAt(0.999, 0.5)).toEqual({ left: '100%', top: '50%', transform: 'translate(-100%, -50%)' })
})

it('shows the watermark for four seconds after ten, for as long as the film moves on', () => {
  const scope = effectScope()
  const { place, advance } = scope.run(useWatermark)!
  /** Lets time pass, with a word from the film each second or none. */
  const shownAfter = (seconds: number, isMoving: boolean) => {
    for (let second = 0; second < seconds; second++) {
      if (isMoving)
        advance()
      vi.advanceTimersByTime(1000)
    }
    return Boolean(place.value)
  }
  expect([shownAfter(9, true), shownAfter(1, true), shownAfter(3, true), shownAfter(1, true)]).toEqual([false, true, true, false])
  expect([shownAfter(9, true), shownAfter(1, true), shownAfter(4, false), shownAfter(30, false)]).toEqual([false, true, false, false])
  advance()
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
