import { Preferences } from '@capacitor/preferences'
import { beforeEach, expect, it, vi } from 'vitest'

vi.mock('@capacitor/preferences', () => ({ Preferences: { set: vi.fn(), remove: vi.fn() } }))

const copies: string[] = []
const page = Object.assign(new EventTarget(), { hidden: false })
vi.stubGlobal('document', page)
const { copyChange } = await import('./storage-copy')

beforeEach(() => {
  vi.useFakeTimers()
  copies.length = 0
  vi.mocked(Preferences.set).mockImplementation(async ({ key, value }) => void copies.push(`${key} ${value}`))
  vi.mocked(Preferences.remove).mockImplementation(async ({ key }) => void copies.push(`no ${key}`))
})

function play(seconds: number) {
  for (let second = 1; second <= seconds; second++) {
    copyChange('place', `${second}`, true)
    vi.advanceTimersByTime(1000)
  }
}

it('copies what changes each second twice a minute, and all else at once', () => {
  play(5)
  copyChange('draft', '一')
  copyChange('draft')
  expect(copies.splice(0)).toEqual(['draft 一', 'no draft'])
  play(70)
  expect(copies).toEqual(['place 25', 'place 55'])
})

it('copies all when the app is left, and when a value is not to change again', () => {
  play(3)
  page.hidden = true
  page.dispatchEvent(new Event('visibilitychange'))
  expect(copies.splice(0)).toEqual(['place 3'])
  play(3)
  copyChange('place', 'end')
  vi.advanceTimersByTime(60_000)
  expect(copies).toEqual(['place end'])
})
