import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import { findChromium } from './chromium.mjs'

export const media = fileURLToPath(new URL('../sample/media/', import.meta.url))

/**
 * Makes a film of a drawing, with one of the pieces of music there. Needs ffmpeg and a browser.
 * `prepare` runs in the browser: it gives a function that draws a moment, from 0 to 1, as a JPEG.
 */
export async function recordFilm(name, prepare, { seconds, rate, music }) {
  const film = spawn('ffmpeg', [
    ...['-y', '-loglevel', 'error', '-f', 'image2pipe', '-framerate', rate, '-c:v', 'mjpeg', '-i', '-', '-i', `${media}${music}.mp3`],
    ...['-c:v', 'libx264', '-preset', 'veryslow', '-tune', 'animation', '-crf', 29, '-g', 3 * rate, '-pix_fmt', 'yuv420p', '-vf', 'scale=out_range=tv'],
    ...['-c:a', 'aac', '-ac', 1, '-b:a', '48k', '-t', seconds, '-movflags', '+faststart', `${media}${name}.mp4`],
  ].map(String), { stdio: ['pipe', 'inherit', 'inherit'] })

  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage()
  await page.evaluate(`window.draw = (${prepare})()`)
  for (let frame = 0; frame < seconds * rate; frame++) {
    const picture = await page.evaluate(time => window.draw(time), frame / (seconds * rate))
    if (!film.stdin.write(picture, 'base64'))
      await once(film.stdin, 'drain')
  }
  film.stdin.end()
  await once(film, 'close')
  await browser.close()
}
