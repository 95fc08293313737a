import { server } from '@/common/server'
import { ask } from '@/platform/dialogs'
import { getNetworkState } from '@/platform/network'
import { getCurrentPages, navigateBack, usePage } from '@/platform/pages'
import { store } from '@/store'

/** Submits the request to cancel the account, then opens the cancellation page, which shows it as pending. */
export function useApplication() {
  const { page, query } = usePage()

  async function logoutApplication() {
    const { type } = await getNetworkState()
    if (type === 'none')
      return false
    return server.logoutApplication({ token: store.token, phone: query.phone }).then(() => true, () => false)
  }

  return async () => {
    while (!await logoutApplication()) {
      const isAgain = await ask({ picture: '/static/failed.png', message: '提交失败', confirm: '点击重试', cancel: '关闭' })
      if (!isAgain)
        return
    }
    const cancellation = getCurrentPages().find(({ path }) => path === 'pages/my/setup/cancellation')
    if (cancellation)
      cancellation.data.isPending = true
    // the learner may have opened that page already
    if (page.isVisible)
      navigateBack()
  }
}
