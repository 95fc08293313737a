import { isPhoneApp } from './device'

/** Runs a phone call that a browser has no use for; a phone that refuses it goes on without. */
async function onPhone(run: () => Promise<unknown>) {
  if (isPhoneApp)
    await run().catch(error => console.warn('the phone refused', error))
}

export function closeSplashScreen() {
  return onPhone(async () => (await import('@capacitor/splash-screen')).SplashScreen.hide())
}

export function keepScreenOn() {
  return onPhone(async () => (await import('@capacitor-community/keep-awake')).KeepAwake.keepAwake())
}

export function lockPortrait() {
  return onPhone(async () => (await import('@capacitor/screen-orientation')).ScreenOrientation.lock({ orientation: 'portrait-primary' }))
}

export function freeOrientation() {
  return onPhone(async () => (await import('@capacitor/screen-orientation')).ScreenOrientation.unlock())
}
