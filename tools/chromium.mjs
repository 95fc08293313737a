import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import process from 'node:process'

/** The browser that tests and pictures use: the one that the setting CHROMIUM names, else the first on PATH. */
export function findChromium() {
  const places = process.env.PATH.split(delimiter).flatMap(folder =>
    ['chromium', 'chromium-browser', 'google-chrome', 'chrome'].map(name => join(folder, name)))
  return [process.env.CHROMIUM, ...places].find(path => path && existsSync(path))
}
