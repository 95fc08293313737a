// Draws sample/media/live-lesson, the picture of the sample's live lessons: the teacher, and the formula that is
// talked about, written down herb by herb. It is kept as a playlist of three-second pieces. Needs ffmpeg and a browser.
import { execFileSync } from 'node:child_process'
import { rmSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { runnerImport } from 'vite'
import { media, recordFilm } from './record-film.mjs'

const seconds = 36

/** Runs in the browser: gives a function that draws the moment `time`, from 0 to 1, as a JPEG. */
function prepare(portrait) {
  const [width, height] = [960, 540]
  const canvas = Object.assign(document.body.appendChild(document.createElement('canvas')), { width, height })
  const pen = canvas.getContext('2d')
  const teacher = Object.assign(new Image(), { src: `data:image/svg+xml,${encodeURIComponent(portrait)}` })
  const isReady = teacher.decode()

  const serif = '"Songti SC", "Noto Serif CJK SC", serif'
  const herbs = ['桂枝', '芍药', '甘草', '生姜', '大枣']
  const signs = ['头痛', '发热', '汗出', '恶风']
  const smooth = (from, to, value) => {
    const part = Math.min(1, Math.max(0, (value - from) / (to - from)))
    return part * part * (3 - 2 * part)
  }

  /** Writes a text sign by sign. */
  function write(text, x, y, size, begun, time, shown) {
    pen.font = `500 ${size}px ${serif}`
    ;[...text].forEach((sign, order) => {
      pen.globalAlpha = shown * smooth(begun + order * 0.018, begun + order * 0.018 + 0.02, time)
      pen.fillText(sign, x + order * size * 1.04, y)
    })
  }

  return async (time) => {
    await isReady
    pen.fillStyle = '#e6e0d4'
    pen.fillRect(0, 0, width, height)
    pen.fillStyle = '#fbf8f2'
    pen.beginPath()
    pen.roundRect(48, 44, 560, 452, 10)
    pen.fill()

    // all is wiped away before it begins again
    const shown = 1 - smooth(0.95, 0.995, time)
    pen.globalAlpha = shown * smooth(0.01, 0.05, time)
    pen.fillStyle = '#3a3028'
    pen.font = `600 46px ${serif}`
    pen.fillText('桂枝汤', 92, 124)
    pen.strokeStyle = '#ca9663'
    pen.lineWidth = 3
    pen.beginPath()
    pen.moveTo(94, 146)
    pen.lineTo(94 + 136 * smooth(0.04, 0.09, time), 146)
    pen.stroke()

    herbs.forEach((herb, index) => write(herb, 92 + index % 3 * 166, 228 + Math.floor(index / 3) * 84, 48, 0.1 + index * 0.1, time, shown))
    pen.fillStyle = '#936232'
    signs.forEach((sign, index) => write(sign, 92 + index * 122, 436, 32, 0.64 + index * 0.06, time, shown))
    pen.globalAlpha = 1

    // the teacher nods now and then while speaking
    const turn = Math.PI * 2 * time
    const nod = 5 * Math.sin(turn * 9) * Math.max(0, Math.sin(turn * 2)) + 2 * Math.sin(turn * 5)
    pen.save()
    pen.beginPath()
    pen.roundRect(640, 150, 272, 346, 10)
    pen.clip()
    pen.drawImage(teacher, 598 + 2 * Math.sin(turn * 3), 142 + nod, 360, 360)
    pen.restore()
    return canvas.toDataURL('image/jpeg', 0.96).split(',')[1]
  }
}

const { module } = await runnerImport(fileURLToPath(new URL('../sample/portraits.ts', import.meta.url)))
const portrait = module.drawPortrait(process.argv[2] ?? '周文海', 720, 720)
await recordFilm('live-whole', `() => (${prepare})(${JSON.stringify(portrait)})`, { seconds, rate: 12, music: 'far-hills' })

execFileSync('ffmpeg', [
  ...['-y', '-loglevel', 'error', '-i', 'live-whole.mp4', '-c', 'copy', '-f', 'hls', '-hls_time', 3, '-hls_playlist_type', 'vod'],
  ...['-hls_segment_type', 'fmp4', '-hls_flags', 'single_file', '-hls_segment_filename', 'live-lesson.mp4', 'live-lesson.m3u8'],
].map(String), { cwd: media })
rmSync(`${media}live-whole.mp4`)
