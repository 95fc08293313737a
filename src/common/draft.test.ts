import { beforeEach, expect, it, vi } from 'vitest'

/** What `userId` finds in the field after the app was started. */
async function startFor(userId: number) {
  vi.resetModules()
  const { connectSession } = await import('./session')
  connectSession({ token: '', vuex_appkey: '', vuex_imei: '', userBaseInfo: { userId }, $uStore: () => {}, askSignIn: () => {} })
  return (await import('./draft')).useDraft('homework-1')
}

beforeEach(() => localStorage.clear())

it('keeps a text for its writer across launches, until it is sent', async () => {
  const text = await startFor(1)
  text.value = '营在里面管养'
  expect((await startFor(2)).value).toBe('')
  const kept = await startFor(1)
  expect(kept.value).toBe('营在里面管养')
  kept.value = ''
  expect((await startFor(1)).value).toBe('')
  expect(localStorage).toHaveLength(0)
})
