import { server } from '@/common/server'
import { trackEvent } from '@/platform/statistics'
import { store } from '.'
import { AUDIO_STOP, closeListeningRecord } from './audio'
import { CLEARPLAYREADDATETIME } from './coins'
import { endSession } from './session'

/** Signs the learner out after the server has confirmed it. If that fails, nothing changes. */
export async function signOut() {
  await server.logout({ userid: store.userBaseInfo && store.userBaseInfo.userId })
  trackEvent('my_exit', '2')
  // close the listening record first: it belongs to this learner
  if (!store.paused)
    stopPlayback()
  endSession()
}

function stopPlayback() {
  store.$uStore('paused', true)
  AUDIO_STOP()
  CLEARPLAYREADDATETIME()
  closeListeningRecord()
}
