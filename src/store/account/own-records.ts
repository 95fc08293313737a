import type { Id } from '@/common/contents'
import { getStorage, removeStorage, setStorage } from '@/platform/storage'
import { reread } from '@/platform/stored'

/** What a learner has searched for and opened. These keys always hold that of the present learner, or of the guest. */
const keys = ['bookSearchRecords', 'findSearchRecords', 'searchRecords', 'findIndex', 'haoWenIndex', 'suibiIndex'] as const
export type OwnRecord = typeof keys[number]

/**
 * Another learner uses the phone, or none: what the one before has left waits under keys of its own until they are back.
 * What a guest has left goes to whoever signs in next, unless they have something of their own here.
 */
export function exchangeRecords(before?: Id, next?: Id) {
  for (const key of keys) {
    if (before !== undefined)
      move(key, `${key}-${before}`)
    if (next !== undefined)
      move(`${key}-${next}`, key)
    reread(key)
  }
}

function move(from: string, to: string) {
  const record = getStorage(from)
  // first, so that even a full storage shows nothing of one learner to another
  removeStorage(from)
  if (record !== undefined)
    setStorage(to, record)
}
