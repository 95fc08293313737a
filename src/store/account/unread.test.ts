import { expect, it } from 'vitest'
import { store } from '@/store'
import { expectUnread, unreadMessages } from './unread'

it('keeps the latest count of the learner who is signed in', () => {
  store.token = 't1'
  const [slow, quick] = [expectUnread(), expectUnread()]
  quick(2)
  expect(unreadMessages.value).toBe(2)
  slow(5)
  expect(unreadMessages.value).toBe(2)
  const late = expectUnread()
  store.token = 't2'
  late(3)
  expect(unreadMessages.value).toBe(0)
})
