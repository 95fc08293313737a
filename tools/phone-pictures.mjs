import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { findChromium } from './chromium.mjs'

const icon = readFileSync(fileURLToPath(new URL('../pictures/APP.svg', import.meta.url)), 'utf8')
const ground = '<rect width="128" height="128" rx="28"'
if (!icon.includes(ground))
  throw new Error('pictures/APP.svg has another ground now: phones cut their icons from it')

/** The icon without its corners, with as much more ground around it. Phones cut the shape themselves. */
function bleeding(margin) {
  return icon
    .replace('viewBox="0 0 128 128"', `viewBox="${-margin} ${-margin} ${128 + 2 * margin} ${128 + 2 * margin}"`)
    .replace(ground, `<rect x="${-margin}" y="${-margin}" width="${128 + 2 * margin}" height="${128 + 2 * margin}"`)
}

const kinds = [
  [/ic_launcher_foreground\.png$/, bleeding(24), '100%'],
  [/ic_launcher_round\.png$/, bleeding(12), '100%; border-radius: 50%'],
  [/ic_launcher\.png$/, icon, '100%'],
  [/AppIcon[^/]*\.png$/, bleeding(0), '100%'],
  [/splash[^/]*\.png$/, icon, '24vmin'],
]

/** Puts the app's own icon and opening picture in the place of every sample that a new phone project brings. */
export async function drawPhonePictures(project) {
  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage()
  for (const file of readdirSync(project, { recursive: true })) {
    const path = `${project}/${file.replaceAll('\\', '/')}`
    const [, picture, width] = kinds.find(([name]) => name.test(path)) ?? []
    if (!picture)
      continue
    const sample = readFileSync(path)
    await page.setViewportSize({ width: sample.readUInt32BE(16), height: sample.readUInt32BE(20) })
    const isOpening = width.includes('vmin')
    await page.setContent(`<style>
      body { margin: 0; height: 100vh; display: grid; place-items: center; background: ${isOpening ? 'white' : 'none'} }
      svg { width: ${width}; height: auto }
    </style>${picture}`)
    await page.screenshot({ path, omitBackground: !isOpening })
  }
  await browser.close()
}
