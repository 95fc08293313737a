import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import process from 'node:process'

/** Debian's Chromium without a window: tests take half the time in it. */
export const headlessShell = 'chromium-headless-shell'

/** Macs and Windows keep Chrome where PATH does not lead. */
const usualPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ...['PROGRAMFILES', 'PROGRAMFILES(X86)', 'LOCALAPPDATA'].map(name => `${process.env[name]}/Google/Chrome/Application/chrome.exe`),
]

/** The browser that tests and pictures use: the one that the setting CHROMIUM names, else the best on PATH, else Chrome in its usual place. */
export function findChromium(names = [headlessShell, 'chromium', 'chromium-browser', 'google-chrome', 'chrome']) {
  const { CHROMIUM } = process.env
  if (CHROMIUM && !existsSync(CHROMIUM))
    throw new Error(`The setting CHROMIUM names a browser that is not there: ${CHROMIUM}`)
  const places = names.flatMap(name => process.env.PATH.split(delimiter).map(folder => join(folder, name)))
  return [CHROMIUM, ...places, ...usualPlaces].find(path => path && existsSync(path))
}
