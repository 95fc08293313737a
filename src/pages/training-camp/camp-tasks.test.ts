import { expect, it, vi } from 'vitest'
import { campDay } from './camp-tasks'

vi.mock('@/platform/audio')

it('a camp\'s day begins at midnight in China', () => {
  const [afternoon, later, night, next] = ['04T15:59', '04T16:01', '04T23:59', '05T00:00'].map(time => campDay(Date.parse(`2026-05-${time}+08:00`)))
  expect([later, night, next]).toEqual([afternoon, afternoon, afternoon! + 1])
})
