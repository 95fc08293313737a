import type { Load } from '@/components/page/use-load'
import { navigateTo, onShow } from '@/platform/pages'
import { store } from '@/store'
import { useCampLoad } from './use-camp-load'

/** What a page shows of the learner's own camps. A guest is led to the sign-in page once; `decline` runs when they come back without having signed in. */
export function useOwnLoad<Data>(ask: () => Promise<Data>, decline = () => {}): Load<NonNullable<Data>> {
  const isSignedIn = () => Boolean(store.token)
  let { token } = store

  const own = useCampLoad(() => {
    // nobody is to see what somebody else has done
    if (token !== store.token)
      own.data = undefined
    token = store.token
    return ask()
  }, { isImmediate: isSignedIn(), isRenewed: isSignedIn })

  // when a session ends, its learner is led there anyway
  let isAsked = isSignedIn()
  onShow(() => {
    if (isSignedIn())
      return
    if (isAsked)
      return decline()
    isAsked = true
    navigateTo('/pages/login/login')
  })
  return own
}
