import { beforeEach, expect, it, vi } from 'vitest'
import { server } from '@/common/server'
import { getStorage } from '@/platform/storage'

vi.mock('@/common/server', () => ({ server: { popularityRecord: vi.fn() } }))

async function startAgain() {
  vi.resetModules()
  return { ...await import('.'), ...await import('./data'), ...await import('@/platform/storage') }
}

beforeEach(() => localStorage.clear())

it('keeps the session across launches, and starts playback anew', async () => {
  const { store } = await startAgain()
  store.$uStore('token', 't1')
  store.$uStore('playinfo.current', '01.20')
  store.paused = false
  expect(getStorage('lifeData')).toMatchObject({ token: 't1', playinfo: { current: '01.20', title: '' } })
  expect(getStorage('lifeData')).not.toHaveProperty('paused')

  const { store: next } = await startAgain()
  expect(next).toMatchObject({ token: 't1', vuex_userInfo: '', playinfo: { current: '00.00' } })
})

it('takes new fields, and starts signed out when what was kept is unreadable', async () => {
  localStorage.setItem('lifeData', '{"token":')
  localStorage.setItem('vuex_advertisement', '[3]')
  const { store } = await startAgain()
  expect(store).toMatchObject({ token: '', vuex_appkey: '', vuex_advertisement: [3], vuex_advertisement_book: [] })
  // the type knows only declared fields
  const set = store.$uStore as (name: string, value: unknown) => void
  set('lateField', { id: 1 })
  set('lateField', { id: 2 })
  expect(store).toHaveProperty('lateField.id', 2)
})

it.each([
  ['null', []],
  ['""', []],
  ['{}', []],
  ['[null,{"videoAudioId":1,"courseId":2,"status":1},{"videoAudioId":3,"courseId":2,"status":0},{"videoAudioId":4,"courseId":"","status":1}]', [1]],
])('finds the downloads that an earlier version finished in %s', async (kept, ids) => {
  localStorage.setItem('downDataAll', kept)
  const { store } = await startAgain()
  expect(store.downDataAll.map(({ videoAudioId }) => videoAudioId)).toEqual(ids)
})

it('keeps the number of an open record for the next one, and tells only the console of a failure', async () => {
  const { $anchor } = await startAgain()
  const send = vi.mocked(server.popularityRecord)
  const settle = () => new Promise(resolve => setTimeout(resolve))
  send.mockResolvedValueOnce({ id: 5 }).mockResolvedValueOnce({ id: 6 })
  $anchor.popularityRecord({ type: 0, dataSource: 2 })
  $anchor.popularityRecord({ type: 1 })
  await settle()
  expect(send.mock.calls).toEqual([0, 1].map(type => [{ type, dataSource: 1 }, { says: 'nothing' }]))
  expect(getStorage('popularityRecordId')).toBe(5)

  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  send.mockRejectedValueOnce({ errMsg: 'request:fail timeout' })
  $anchor.popularityRecord({ type: 0 })
  await settle()
  expect(getStorage('popularityRecordId')).toBe(5)
  expect(warn.mock.calls).toEqual([['数据采集报错17'], ['request:fail timeout']])
})

it('goes on when storage is full', async () => {
  const { store, getStorage, setStorage } = await startAgain()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  store.$uStore('token', 't2')
  expect(setStorage('other', 1)).toBe(false)
  expect(getStorage('lifeData')).toMatchObject({ token: 't2' })
  full.mockRestore()
  expect(setStorage('other', 2)).toBe(true)
  expect(localStorage.getItem('other')).toBe('2')
})
