import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { changeStorageSoon, flushStorage, getStorage, keepApart, removeStorage, setStorage } from './storage'

const written = () => localStorage.getItem('position')

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('gathers quick writes, and reads the newest at once', () => {
  const write = vi.spyOn(localStorage, 'setItem')
  for (let position = 1; position <= 50; position++) {
    changeStorageSoon('position', () => position)
    expect(getStorage('position')).toBe(position)
    vi.advanceTimersByTime(200)
  }
  expect(write).toHaveBeenCalledTimes(10)
  vi.advanceTimersByTime(1000)
  expect(written()).toBe('50')
})

it.each([
  ['flushed', flushStorage, '1'],
  ['written over', () => setStorage('position', 2), '2'],
  ['removed', () => removeStorage('position'), null],
])('has the last word at once when a gathered value is %s', (_, act, expected) => {
  changeStorageSoon('position', () => 1)
  act()
  expect(written()).toBe(expected)
  vi.advanceTimersByTime(5000)
  expect(written()).toBe(expected)
})

it('adds to a list what another tab has not written over', () => {
  const add = (entry: string) => changeStorageSoon<string[]>('list', (list = []) => [...list, entry])
  localStorage.setItem('list', '["a"]')
  add('b')
  add('c')
  localStorage.setItem('list', '["a","other"]')
  expect(getStorage('list')).toEqual(['a', 'other', 'b', 'c'])
  flushStorage()
  expect(localStorage.getItem('list')).toBe('["a","other","b","c"]')
})

it('keeps apart what concerns this run alone', () => {
  localStorage.setItem('record', '1')
  keepApart(['record'])
  expect(getStorage('record')).toBe(null)
  setStorage('record', 2)
  // another tab
  localStorage.setItem('record', 'null')
  expect(getStorage('record')).toBe(2)
  removeStorage('record')
  expect(getStorage('record')).toBe(null)
})
