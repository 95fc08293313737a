import type { LearnerSession } from './session'
import { readAddress } from '@/platform/links'
import { getCurrentPages, reLaunch } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { stop } from '@/store/playback/queue'
import { adoptSession } from './session'

function learnerOf({ token, userBaseInfo }: LearnerSession) {
  return token && userBaseInfo ? userBaseInfo.userId : undefined
}

/**
 * Follows another tab in which somebody has signed in or out. What is open here ends in the name of the learner before,
 * and the app begins anew.
 */
export function followSession() {
  const session: LearnerSession = { token: '', userBaseInfo: '', vuex_userInfo: '', ...getStorage('lifeData') }
  const { token, userBaseInfo, vuex_userInfo } = session
  if (learnerOf(session) !== learnerOf(store)) {
    stop()
    // a guest stays where they are, but a learner's place is not the next one's
    const place = store.token ? undefined : getCurrentPages().filter(({ path }) => !path.startsWith('pages/login/')).at(-1)
    reLaunch(place ? readAddress(place.url) : '/pages/listening/listening')
    setStorage('courseMaterialRecordId', null)
  }
  if (token !== store.token)
    adoptSession({ token, userBaseInfo, vuex_userInfo })
  else
    store.vuex_userInfo = vuex_userInfo
}
