import { readAddress } from '@/platform/links'
import { navigateTo } from '@/platform/pages'

/** Opens a link from a server: a page of the app, or a web address in the web view. Other links are ignored. */
export function openLink(address: string): boolean {
  return /^https?:\/\//i.test(address)
    ? navigateTo('/pages/webView/webView', { src: address })
    : navigateTo(readAddress(address))
}
