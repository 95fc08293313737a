import type { Load } from '@/components/page/use-load'
import { onAppReturn } from '@/components/page/on-app-return'
import { useLoad } from '@/components/page/use-load'
import { navigateTo, onShow } from '@/platform/pages'
import { store } from '@/store'
import { campDay } from './camp-tasks'

/**
 * What a page shows of the learner's own camps, asked for on every show and when they return to the app, for the day may
 * have changed. A guest is led to the sign-in page once; `decline` runs when they come back without having signed in.
 */
export function useOwnLoad<Data>(ask: () => Promise<Data>, decline = () => {}): Load<NonNullable<Data>> {
  const own = useLoad(ask, { isImmediate: false })
  /** For whom it was loaded, and on which day. */
  let shown = ''
  let isAsked = false

  /** Nobody is to see what somebody else has done, or take yesterday's tasks for those of today. */
  function isOutdated() {
    const before = shown
    shown = `${store.token} ${campDay()}`
    return shown !== before
  }

  onShow(() => {
    if (store.token) {
      if (isOutdated())
        own.reset()
      // what has failed is tried again anyway
      else if (!own.error)
        own.load()
      // when the session ends, they are led there anyway
      isAsked = true
    }
    else if (isAsked) {
      decline()
    }
    else {
      isAsked = true
      navigateTo('/pages/login/login')
    }
  })
  onAppReturn(() => store.token && (isOutdated() ? own.reset() : own.load()))
  return own
}
