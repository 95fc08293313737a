import type { QueryValue } from '@/platform/pages'
import { config } from '@/config'
import { formatQuery } from '@/platform/links'
import { getCurrentPages } from '@/platform/pages'

const pageKey = 'pageBeforeSignIn'

/**
 * Opens WeChat's authorisation page, which returns to the web sign-in page with a code. After signing in, the learner
 * is back on the page they came from, unless `state` names another one. `query` is passed to the sign-in page.
 */
export function authorizeInWeChat(state = '', query?: Record<string, QueryValue>): Promise<never> {
  const left = getCurrentPages().filter(page => !page.path.startsWith('pages/login/')).at(-1)
  if (left)
    sessionStorage.setItem(pageKey, left.url)
  const address = new URL(config.wechatAuthorizeUrl)
  address.search = formatQuery({
    appid: config.wechatAppId,
    redirect_uri: config.wxUrl + formatQuery(query),
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state,
  })
  address.hash = 'wechat_redirect'
  // replace this page in the history, so that going back does not redirect again
  location.replace(address)
  return new Promise(() => {})
}

/** The page from which this tab last went to WeChat. */
export function pageBeforeSignIn(): string | undefined {
  return sessionStorage.getItem(pageKey) ?? undefined
}
