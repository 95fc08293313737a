import { readAddress } from '@/platform/links'
import { navigateTo } from '@/platform/pages'

/** Opens what a link from outside names: a page of the app, or a web address in the web view. Anything else opens nothing. */
export function openLink(address: string): boolean {
  return /^https?:\/\//i.test(address)
    ? navigateTo('/pages/webView/webView', { src: address })
    : navigateTo(readAddress(address))
}
