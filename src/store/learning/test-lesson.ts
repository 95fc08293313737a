import { beforeEach, vi } from 'vitest'
import { connectSession } from '@/common/session'
import { request } from '@/platform/http'
import { store } from '@/store'

// For units that tell the server how far a lesson is. Their tests replace `request` themselves.

export const sent = vi.mocked(request)
export const lesson = { id: 7, courseId: 1, materialId: 2, albumId: 0, conType: 5 }
export const at = (current_value: number, duration_value = 60) => ({ ...store.playinfo, current_value, duration_value })
export const settle = () => vi.advanceTimersByTimeAsync(0)

/** What went out, by the last part of its path. */
export function bodies(name: string) {
  return sent.mock.calls.filter(([{ url }]) => url.endsWith(`/${name}`)).map(([{ data }]) => data as Record<string, any>)
}

export function answer(replies: Record<string, unknown>) {
  sent.mockImplementation(async ({ url }) => ({ data: replies[url.split('/').pop()!] ?? { code: 200, data: null } }) as any)
}

beforeEach(() => {
  vi.useFakeTimers()
  connectSession(store)
  vi.clearAllMocks()
  localStorage.clear()
  answer({})
  store.userBaseInfo = { userId: 9, alias: '', face: '', phone: '' }
  store.playObj = { ...lesson }
})
