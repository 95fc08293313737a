import { App } from '@capacitor/app'
import { config } from '@/config'
import { version } from '../../package.json'
import { isPhoneApp } from './device'

let argument: string | undefined

// "redade://pages/my/my", "redade:///pages/my/my" and a bare path all name the same page
function toArgument(url: string) {
  const text = url.replace(/^[a-z][\w+.-]*:\/\//i, '')
  return text.includes('/') ? `/${text.replace(/^\/+/, '')}` : text
}

/** The page that the opening link asked for, or an empty text if the link only opened the app; undefined when its icon was tapped. */
export function launchArgument(): string | undefined {
  return argument
}

export function setLaunchArgument(text: string) {
  argument = text
}

/** WeChat, too, opens the app with an address, which names no page and is for its plugin alone. */
const isForUs = (url: string) => url.toLowerCase().startsWith(`${config.callAppProtocol.toLowerCase()}:`)

const followedKey = 'followedLink'
/** Phones tell of the link that started the app a second time, to whoever listens first. */
let toldAgain: string | undefined

function follow(url: string) {
  globalThis.sessionStorage?.setItem(followedKey, url)
  argument = toArgument(url)
}

export async function readLaunchArgument() {
  const launch = isPhoneApp ? await App.getLaunchUrl() : undefined
  // phones reload the pages of an app that has rested for long, and still name the link that was followed back then
  if (launch?.url && isForUs(launch.url) && launch.url !== globalThis.sessionStorage?.getItem(followedKey))
    follow(toldAgain = launch.url)
}

/** Calls `run` when a link opens the app while it is already running. */
export function onRelaunch(run: () => void) {
  if (isPhoneApp) {
    App.addListener('appUrlOpen', ({ url }) => {
      const isKnown = url === toldAgain
      toldAgain = undefined
      if (isKnown || !isForUs(url))
        return
      follow(url)
      run()
    })
  }
  else {
    addEventListener('newintent', (event) => {
      argument = toArgument((event as CustomEvent<string>).detail)
      run()
    })
  }
}

/** Where `run` finds nothing to close, the key puts the app away, in which lessons sound on and downloads go on. */
export function onBackKey(run: () => boolean) {
  if (isPhoneApp)
    App.addListener('backButton', () => run() || App.minimizeApp())
}

export function onAppShow(run: () => void) {
  document.addEventListener('visibilitychange', () => document.visibilityState === 'visible' && run())
}

/** iOS and browsers do not let an app close itself; there the learner stays where they are. */
export function quitApp() {
  if (isPhoneApp)
    App.exitApp().catch(() => {})
  else
    window.close()
}

export async function getAppVersion(): Promise<string> {
  return isPhoneApp ? (await App.getInfo()).version : version
}
