// Phones show a small picture much faster than a drawing, so each drawing is turned into one, once, where Chromium is at hand.

import { createHash, randomUUID } from 'node:crypto'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { fileURLToPath } from 'node:url'
import { findChromium } from '../tools/chromium.mjs'

const folder = fileURLToPath(new URL('../node_modules/.pictures/', import.meta.url))
const executablePath = findChromium()

type Studio = Awaited<ReturnType<typeof openStudio>>
let studio: Promise<Studio> | undefined
let closing: ReturnType<typeof setTimeout> | undefined

async function openStudio() {
  // only where it is needed, since it takes a moment to load
  const { chromium }: typeof import('@playwright/test') = createRequire(import.meta.url)('@playwright/test')
  const browser = await chromium.launch({ executablePath })
  return { browser, page: await browser.newPage() }
}

/** The browser stays for as long as pictures are asked for. */
function enterStudio() {
  clearTimeout(closing)
  closing = setTimeout(() => {
    studio?.then(({ browser }) => browser.close()).catch(() => {})
    studio = undefined
  }, 10_000)
  closing.unref()
  return studio ??= openStudio()
}

async function render(svg: string, width: number, height: number) {
  const { page } = await enterStudio()
  const address = await page.evaluate(async ({ svg, width, height }) => {
    const drawing = new Image(width, height)
    drawing.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
    await drawing.decode()
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    canvas.getContext('2d')!.drawImage(drawing, 0, 0, width, height)
    return canvas.toDataURL('image/webp', 0.9)
  }, { svg, width, height })
  return Buffer.from(address.split(',')[1]!, 'base64')
}

/** The drawing as a WebP picture; undefined where there is no browser to make it. */
export async function toPixels(svg: string, width: number, height: number): Promise<Buffer | undefined> {
  if (!executablePath)
    return
  const file = `${folder}${createHash('sha1').update(`${width} ${height} ${svg}`).digest('hex')}.webp`
  try {
    return await readFile(file)
  }
  catch {}
  try {
    const picture = await render(svg, width, height)
    await mkdir(folder, { recursive: true })
    // the same picture may be made twice at once, and none may read half of it
    const draft = `${file}.${randomUUID()}`
    await writeFile(draft, picture)
    await rename(draft, file)
    return picture
  }
  catch (error) {
    console.warn('sample: a picture stays a drawing', (error as Error).message)
  }
}
