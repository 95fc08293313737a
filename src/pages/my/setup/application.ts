import type { Rights } from './rights'
import { server } from '@/common/server'
import { ask } from '@/platform/dialogs'
import { getNetworkState } from '@/platform/network'
import { getCurrentPages, navigateBack, onShow, redirectTo, useHeld, usePage } from '@/platform/pages'
import { store } from '@/store'

/** What the steps of a cancellation find out, one after the other. */
export interface Application {
  phone: string
  /** What the server gave for the code sent to the phone. Nothing is submitted without it. */
  accepted?: { code: string, rights: Rights }
}

const path = 'pages/my/setup/cancellation'

function toFirstStep() {
  if (getCurrentPages().at(-2)?.path === path)
    navigateBack()
  else
    redirectTo(`/${path}`)
}

/** The cancellation that the learner has begun. Without one, or without the accepted code that a step needs, the first step opens. */
export function useApplication({ needsCode = false } = {}) {
  const { page } = usePage()
  const application = useHeld('application', toFirstStep)
  if (application && needsCode && !application.accepted)
    onShow(toFirstStep)

  async function logoutApplication(token: string) {
    const { type } = await getNetworkState()
    if (type === 'none' || !application?.accepted)
      return false
    return server.logoutApplication({ token, phone: application.phone }).then(() => true, () => isFiled(token))
  }

  /** The server may have taken the request although its reply was lost. */
  function isFiled(token: string) {
    return server.getLogoutStatus({ token }, { says: 'nothing' }).then(Boolean, () => false)
  }

  /** Submits the request, then opens the cancellation page, which shows it as pending. */
  async function apply() {
    const { token } = store
    for (let isSent = false; !isSent;) {
      isSent = await logoutApplication(token)
      // somebody else may have signed in, whose account it is not
      if (token !== store.token)
        return
      if (!isSent && !await ask({ picture: '/static/failed.png', message: '提交失败', confirm: '点击重试', cancel: '关闭' }))
        return
    }
    const cancellation = getCurrentPages().find(page => page.path === path)
    if (cancellation)
      cancellation.data.isPending = true
    // the learner may have opened that page already
    if (page.isVisible)
      navigateBack()
  }

  return { application, apply }
}
