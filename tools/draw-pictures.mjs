// Renders pictures/**.svg to public/static/**.png at three times their size.
// Names on the command line (`empty/wsc APP`) limit the run to those pictures.
import { mkdirSync, readdirSync, readFileSync } from 'node:fs'
import { dirname } from 'node:path'
import process from 'node:process'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { findChromium } from './chromium.mjs'

/**
 * Taken from this script's own place, so the run may start in any folder.
 */
const root = fileURLToPath(new URL('..', import.meta.url))
const asked = process.argv.slice(2)
/**
 * Names lose their ending and get forward slashes, so that `empty/wsc` matches on Windows too.
 */
const names = readdirSync(`${root}pictures`, { recursive: true })
  .filter(file => file.endsWith('.svg'))
  .map(file => file.slice(0, -4).replaceAll('\\', '/'))
  .filter(name => !asked.length || asked.includes(name))

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage({ deviceScaleFactor: 3 })
for (const name of names) {
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${readFileSync(`${root}pictures/${name}.svg`, 'utf8')}`)
  const path = `${root}public/static/${name}.png`
  mkdirSync(dirname(path), { recursive: true })
  // Only the svg's box is taken. With the default white background left out, transparent parts
  // stay transparent; the page's scale factor turns a width of 100 into 300 pixels.
  await page.locator('svg').screenshot({ path, omitBackground: true })
}
await browser.close()
