import type { PageQuery } from '@/platform/pages'
import type { SignInReply, SignInRoute } from '@/store/session'
import { ref } from 'vue'
import { readAddress } from '@/platform/links'
import { getCurrentPages, redirectTo, switchTab, topPage, usePage, useReturn } from '@/platform/pages'
import { postLogin, routeByState, storeSession } from '@/store/session'

/**
 * Signs in one learner at a time, then opens the page that `destination` names by a `state` or an
 * `advertisementUrl`, or else goes back.
 */
export function useSignIn(route: SignInRoute, destination: PageQuery = usePage().query) {
  const { page } = usePage()
  const goBack = useReturn()
  const isBusy = ref(false)
  let letIn: string | undefined

  /**
   * `ask` requests the session. If the session arrived but the profile did not, the next attempt with the same `account`
   * only loads the profile. If `ask` returns nothing, the sign-in continues on another page or was cancelled.
   */
  async function signIn(account: string, ask: () => Promise<SignInReply | undefined>) {
    if (isBusy.value)
      return
    isBusy.value = true
    let isLeaving = false
    try {
      if (letIn !== account) {
        const reply = await ask()
        if (!reply)
          return
        storeSession(reply)
        letIn = account
      }
      await postLogin(route)
      // do not leave if the learner has opened another page in the meantime
      isLeaving = topPage.value === page
      if (isLeaving)
        leave()
    }
    finally {
      isBusy.value = isLeaving
    }
  }

  /** Closes all open sign-in pages, and opens the destination or returns to the page below. */
  function leave() {
    const open = getCurrentPages()
    const count = open.filter(({ path }) => path.startsWith('pages/login/')).length
    const target = routeByState(destination)
    const { advertisementUrl } = destination
    const url = target?.url ?? (advertisementUrl ? readAddress(advertisementUrl) : undefined)
    if (url && redirectTo(url, target?.query, count))
      return
    if (count < open.length)
      goBack(count)
    else
      switchTab('/pages/listening/listening')
  }

  return { isBusy, signIn }
}
