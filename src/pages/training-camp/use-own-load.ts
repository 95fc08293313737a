import type { Load } from '@/components/page/use-load'
import { useLoad } from '@/components/page/use-load'
import { navigateTo, onShow } from '@/platform/pages'
import { store } from '@/store'
import { onAppReturn } from './on-app-return'

/**
 * What a page shows of the learner's own camps, asked for on every show and when they return to the app, for the day may
 * have changed. A guest is led to the sign-in page once; `decline` runs when they come back without having signed in.
 */
export function useOwnLoad<Data>(ask: () => Promise<Data>, decline = () => {}): Load<NonNullable<Data>> {
  const own = useLoad(ask, { isImmediate: false })
  let learner = ''
  let isAsked = false
  onShow(() => {
    if (store.token) {
      // somebody else may have signed in; what has failed is tried again anyway
      if (learner !== store.token)
        own.reset()
      else if (!own.error)
        own.load()
      learner = store.token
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
  onAppReturn(() => store.token && own.load())
  return own
}
