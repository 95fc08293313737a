import { computed, shallowRef } from 'vue'
import { server } from '@/common/server'
import { store } from '@/store'

const counted = shallowRef({ token: '', count: 0 })

/** How many of the operator's messages the learner has not read. Every dot says the same, and goes with the account. */
export const unreadMessages = computed(() => counted.value.token === store.token ? counted.value.count : 0)

/** Notes what a server has said of this learner. */
export function keepUnread(token: string, count: number) {
  // somebody else may have signed in meanwhile
  if (token === store.token)
    counted.value = { token, count }
}

export async function countUnread() {
  const { token } = store
  const count = await server.countUnReadMsgByUserId({ token }, { says: 'needed' }).catch(() => undefined)
  if (count !== undefined)
    keepUnread(token, Number(count))
}
