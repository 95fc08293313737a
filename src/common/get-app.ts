import { config } from '@/config'
import { isInWeChat, isIos } from '@/platform/device'
import { toast } from '@/platform/dialogs'

// used by the web site's pages, for visitors without the phone app

/** Opens the app's page in the phone's store. */
export function toStorePage() {
  location.assign(isIos ? config.appStoreUrl : config.appMarketUrl)
}

export function downloadApp() {
  // WeChat's browser cannot download files
  if (!isIos && isInWeChat())
    return toast('点击右上角 在浏览器打开', 5000)
  // wait a moment, so that the button is seen to react
  setTimeout(() => location.assign(isIos ? config.appStoreUrl : config.androidPackageUrl), 100)
}
