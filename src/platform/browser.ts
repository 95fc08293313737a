import { isPhoneApp } from './device'
import { check } from './dialogs'

/** Opens an address outside the app, in the system's browser or in the App Store. Others are refused, as is one that a server left out. */
export function openUrl(url: string | null) {
  if (!check(/^(?:https?|itms-apps):\/\//i.test(url ?? ''), '这个网址打不开'))
    return
  if (isPhoneApp)
    return void window.open(url!, '_blank', 'noopener')
  const opened = window.open(url!, '_blank')
  // iPhones refuse a window that was asked for some time after the tap
  if (opened)
    opened.opener = null
  else
    location.assign(url!)
}

/** Shows a web page in a browser window on top of the app, until the learner closes it. */
export async function showWebPage(url: string) {
  if (!isPhoneApp)
    return openUrl(url)
  const { Browser } = await import('@capacitor/browser')
  const closed = new Promise<void>(resolve => Browser.addListener('browserFinished', resolve))
  await Browser.open({ url }).then(() => closed, () => openUrl(url))
  Browser.removeAllListeners()
}
