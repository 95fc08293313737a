import type { HttpFailure } from '@/platform/http'
import type { PageQuery } from '@/platform/pages'
import type { SignInReply, SignInRoute } from '@/store/account/session'
import { ref, watch } from 'vue'
import { isCode, ReplyCode } from '@/common/reply'
import { toast } from '@/platform/dialogs'
import { readAddress } from '@/platform/links'
import { getCurrentPages, redirectTo, switchTab, topPage, usePage, useReturn } from '@/platform/pages'
import { store } from '@/store'
import { postLogin, routeByState, storeSession } from '@/store/account/session'
import { countSignInPages } from './accounts'

/**
 * Signs in one learner at a time, then opens the page that `destination` names by a `state` or an
 * `advertisementUrl`, or else goes back.
 */
export function useSignIn(route: SignInRoute, destination: PageQuery = usePage().query) {
  const { page } = usePage()
  const goBack = useReturn()
  const isBusy = ref(false)
  let letIn: string | undefined

  // the answer to a sign-in that the learner went back from may let them in while they look at this page
  const { token: tokenBefore } = store
  const isLetInElsewhere = () => topPage.value === page && !isBusy.value && !letIn && Boolean(store.token) && store.token !== tokenBefore
  watch(isLetInElsewhere, (isIn) => {
    if (isIn) {
      isBusy.value = true
      leave()
    }
  })

  /**
   * `ask` requests the session. If the session arrived but the profile did not, the next attempt with the same `account`
   * only loads the profile. If `ask` returns nothing, the sign-in continues on another page or was cancelled.
   */
  async function signIn(account: string, ask: () => Promise<SignInReply | undefined>) {
    if (isBusy.value)
      return
    isBusy.value = true
    let isLeaving = false
    let { token } = store
    try {
      if (letIn !== account) {
        const reply = await ask()
        // somebody else may have signed in meanwhile
        if (!reply || (store.token && store.token !== token))
          return
        storeSession(reply)
        letIn = account
        token = reply.token
      }
      await postLogin(route)
      // do not leave if the learner has opened another page in the meantime
      isLeaving = topPage.value === page
      if (isLeaving)
        leave()
    }
    catch (failure) {
      // by now somebody else may have signed in
      if (letIn && token === store.token && isCode(ReplyCode.sessionEnded, (failure as HttpFailure).data?.code)) {
        letIn = undefined
        store.$uStore('token', '')
        toast('登录已失效，请重新登录')
      }
      throw failure
    }
    finally {
      isBusy.value = isLeaving
    }
  }

  /** Closes all open sign-in pages, and opens the destination or returns to the page below. */
  function leave() {
    const count = countSignInPages()
    const target = routeByState(destination)
    const { advertisementUrl } = destination
    const url = target?.url ?? (advertisementUrl ? readAddress(advertisementUrl) : undefined)
    if (url && redirectTo(url, target?.query, count))
      return
    if (count < getCurrentPages().length)
      goBack(count)
    else
      switchTab('/pages/listening/listening')
  }

  return { isBusy, signIn }
}
