import { isPhoneApp } from './device'

/** Opens an address outside the app, in the system's browser or in the App Store. Other kinds of address are refused. */
export function openUrl(url: string) {
  if (/^(?:https?|itms-apps):\/\//i.test(url))
    window.open(url, '_blank', 'noopener')
  else
    console.warn('not a web address:', url.split(':')[0])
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
