import { Capacitor } from '@capacitor/core'
import { Device } from '@capacitor/device'

type Os = 'ios' | 'android'

function findOs(): Os {
  if (Capacitor.isNativePlatform())
    return Capacitor.getPlatform() as Os
  // `?os=ios` or `?os=android` makes a browser behave like that phone until its tab is closed
  const chosen = new URLSearchParams(globalThis.location?.search).get('os')
  try {
    if (chosen === 'ios' || chosen === 'android')
      sessionStorage.setItem('os', chosen)
    const kept = globalThis.sessionStorage?.getItem('os')
    if (kept)
      return kept as Os
  }
  catch {
    // some browsers block storage
  }
  return /iPhone|iPad/.test(globalThis.navigator?.userAgent) ? 'ios' : 'android'
}

export const os = findOs()
export const isIos = os === 'ios'
export const isPhoneApp = Capacitor.isNativePlatform()
/** The page is open in WeChat's own browser. */
export const isInWeChat = () => /micromessenger/i.test(navigator.userAgent)

/** The phone's model and system, as the sign-in sends them. */
export async function getPhoneModel() {
  const { model, manufacturer, operatingSystem, osVersion } = await Device.getInfo()
  return { model, vendor: manufacturer, osVersion: `${operatingSystem} ${osVersion}` }
}

/** An id for this installation. Ask for it only after the learner has agreed to the privacy policy. */
export async function getDeviceId(): Promise<string> {
  const { identifier } = await Device.getId()
  return identifier
}
