import { isPhoneApp } from './device'

/** Opens an address outside the app: the system's browser, or the store for a store page. Nothing else is open to it. */
export function openUrl(url: string) {
  if (/^(?:https?|itms-apps):\/\//i.test(url))
    window.open(url, '_blank', 'noopener')
  else
    console.warn('not a web address:', url.split(':')[0])
}

/** Shows a web page over the app, in a window of the system's own. */
export async function showWebPage(url: string) {
  if (!isPhoneApp)
    return openUrl(url)
  const { Browser } = await import('@capacitor/browser')
  await Browser.open({ url }).catch(() => openUrl(url))
}
