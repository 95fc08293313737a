import type { QueryValue } from '@/platform/pages'
import { config } from '@/config'
import { formatQuery } from '@/platform/links'
import { getCurrentPages } from '@/platform/pages'

const pageKey = 'pageBeforeSignIn'

/**
 * Sends the browser to WeChat, which brings it to the web sign-in page with a code. Signed in, the learner returns
 * to the page they left, unless `state` leads elsewhere. `query` goes to the sign-in page, too.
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
  // the way back leads past the page that only sends on
  location.replace(address)
  return new Promise(() => {})
}

/** The page from which this tab last left for WeChat. */
export function pageBeforeSignIn(): string | undefined {
  return sessionStorage.getItem(pageKey) ?? undefined
}
