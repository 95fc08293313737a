import { computed, shallowRef } from 'vue'
import { server } from '@/common/server'
import { store } from '@/store'

const counted = shallowRef({ token: '', count: 0 })

/** How many of the operator's messages the learner has not read. Every dot says the same, and goes with the account. */
export const unreadMessages = computed(() => counted.value.token === store.token ? counted.value.count : 0)

let askedTimes = 0
let keptTime = 0

/** To be called before a server is asked. Gives what keeps its answer, unless somebody else has signed in by then, or a later one is there. */
export function expectUnread() {
  const { token } = store
  const time = ++askedTimes
  return (count: number) => {
    if (token !== store.token || time < keptTime)
      return
    keptTime = time
    counted.value = { token, count }
  }
}

export async function countUnread() {
  const keep = expectUnread()
  const count = await server.countUnReadMsgByUserId({ token: store.token }, { says: 'needed' }).catch(() => undefined)
  if (count !== undefined)
    keep(Number(count))
}
