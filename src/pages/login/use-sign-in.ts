import type { PageQuery } from '@/platform/pages'
import type { SignInReply, SignInRoute } from '@/store/session'
import { ref } from 'vue'
import { readAddress } from '@/platform/links'
import { getCurrentPages, redirectTo, switchTab, topPage, usePage, useReturn } from '@/platform/pages'
import { postLogin, routeByState, storeSession } from '@/store/session'

/**
 * Leads one learner at a time through the server's door and on to where they wanted to go: to the page that
 * `destination` names by a `state` or an `advertisementUrl`, else back.
 */
export function useSignIn(route: SignInRoute, destination: PageQuery = usePage().query) {
  const { page } = usePage()
  const goBack = useReturn()
  const isBusy = ref(false)
  let letIn: string | undefined

  /**
   * `ask` gets the session. When it came but the profile did not, the same `account`'s next try asks only for
   * the profile. Without a session the sign-in goes on elsewhere, or not at all.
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
      // who has gone elsewhere meanwhile stays there
      isLeaving = topPage.value === page
      if (isLeaving)
        leave()
    }
    finally {
      isBusy.value = isLeaving
    }
  }

  /** Closes the sign-in pages, which may lie on one another, for the page that was asked for or the one below. */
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
