import { config } from '@/config'
import { isInWeChat, isIos } from '@/platform/device'
import { toast } from '@/platform/dialogs'

// what the web site's pages do for visitors without the phone app

/** Leads to the app's page in the phone's store. */
export function toStorePage() {
  location.assign(isIos ? config.appStoreUrl : config.appMarketUrl)
}

export function downloadApp() {
  // WeChat's browser downloads nothing
  if (!isIos && isInWeChat())
    return toast('点击右上角 在浏览器打开', 5000)
  // the button is seen pressed before the page goes
  setTimeout(() => location.assign(isIos ? config.appStoreUrl : config.androidPackageUrl), 100)
}
