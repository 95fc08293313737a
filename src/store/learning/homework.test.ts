import { expect, it, vi } from 'vitest'
import { store } from '@/store'
import { findHandedIn, openHomework } from './homework'

const signIn = (userId: number) => Object.assign(store, { token: `token-${userId}`, userBaseInfo: { userId, alias: '', face: '', phone: '' } })

it('hands in nothing in the name of who has signed in since', async () => {
  const send = vi.fn(async () => 5)
  signIn(1)
  const homework = openHomework({ place: 'camp-1-2', olderKey: '12', upload: 'weekHomeworkImgUpload' })
  signIn(2)
  await expect(homework.handIn(send)).rejects.toThrow()
  expect(send).not.toHaveBeenCalled()

  signIn(1)
  await homework.handIn(send)
  expect(findHandedIn('camp-1-2')).toBe(5)
  signIn(2)
  expect(findHandedIn('camp-1-2')).toBeUndefined()
})
