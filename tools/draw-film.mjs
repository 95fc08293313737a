// Draws sample/media/year-of-a-sprig.mp4: a sprig through the twenty-four solar terms, three seconds for each.
// The film is what the sample courses' videos show. Its spring stands there as a playlist too. Needs ffmpeg and a browser.
import { execFileSync } from 'node:child_process'
import { media, recordFilm } from './record-film.mjs'

/**
 * The playlist at the end takes a quarter of this: 18 seconds, or six terms.
 */
const seconds = 72

/** Runs in the browser: gives a function that draws the moment `time`, from 0 to 1, as a JPEG. */
function prepare() {
  const [width, height] = [960, 540]
  const canvas = Object.assign(document.body.appendChild(document.createElement('canvas')), { width, height })
  const pen = canvas.getContext('2d')
  const terms = '立春 雨水 惊蛰 春分 清明 谷雨 立夏 小满 芒种 夏至 小暑 大暑 立秋 处暑 白露 秋分 寒露 霜降 立冬 小雪 大雪 冬至 小寒 大寒'.split(' ')

  // paper, leaves, at the start of each season and once more at the year's end
  const seasons = [
    [[221, 226, 214], [112, 138, 100]],
    [[224, 222, 200], [86, 118, 92]],
    [[222, 206, 184], [160, 112, 62]],
    [[222, 222, 224], [140, 120, 104]],
    [[221, 226, 214], [112, 138, 100]],
  ]
  const mix = (from, to, part) => from.map((value, index) => Math.round(value + (to[index] - value) * part))
  // Gives 0 up to `from`, 1 from `to` on, and an eased curve between them.
  const smooth = (from, to, value) => {
    const part = Math.min(1, Math.max(0, (value - from) / (to - from)))
    return part * part * (3 - 2 * part)
  }
  // A colour array joins with commas, which may not stand beside a slash: 221,226,214 becomes
  // rgb(221 226 214 / 1).
  const rgb = (colour, alpha = 1) => `rgb(${colour} / ${alpha})`.replaceAll(',', ' ')

  const pairs = 8
  const foot = [650, 560]
  const length = 470

  return (time) => {
    // At time 1 the season would be 4 and the lookup of season 5 would find nothing; the cap keeps
    // the last blend between entries 3 and 4.
    const season = Math.min(3.999, time * 4)
    const [from, to] = [seasons[Math.floor(season)], seasons[Math.floor(season) + 1]]
    // Colours hold for three quarters of a season and blend in its last quarter, so there is no
    // jump where the next begins.
    const turn = smooth(0.75, 1, season % 1)
    const paper = mix(from[0], to[0], turn)
    const ink = mix(from[1], to[1], turn)
    pen.fillStyle = rgb(paper)
    pen.fillRect(0, 0, width, height)

    // the moon crosses the sky once
    pen.fillStyle = 'rgb(255 255 255 / 48%)'
    pen.beginPath()
    pen.arc(250 + 130 * time, 190 - 60 * Math.sin(Math.PI * time), 74, 0, 7)
    pen.fill()

    const grown = 0.16 + 0.84 * smooth(0, 0.42, time)
    const sway = Math.sin(time * Math.PI * 12) * 7
    // Gives the stem's place at `part`, 0 at the foot and 1 at the tip. Bend and sway grow with
    // its square, so the foot stays still; without sway, the full-grown tip is at 560, 90.
    const on = part => [foot[0] - 90 * part * part * grown + sway * part * part, foot[1] - length * part * grown]
    pen.strokeStyle = rgb(mix(ink, [110, 84, 60], 0.5), 0.8)
    pen.lineWidth = 6
    pen.lineCap = 'round'
    pen.beginPath()
    pen.moveTo(...on(0))
    // Adding 0.05 gathers rounding errors; a limit of exactly 1 could lose the tip.
    for (let part = 0.05; part <= 1.001; part += 0.05)
      pen.lineTo(...on(part))
    pen.stroke()

    for (let pair = 0; pair < pairs; pair++) {
      const part = 0.22 + 0.78 * pair / (pairs - 1)
      for (const side of [-1, 1]) {
        // The right leaf of a pair follows half a step after the left, so `order` runs from 0 to
        // 7.5 and the last leaf is open at 0.4575.
        const order = pair + (side > 0 ? 0.5 : 0)
        const open = smooth(0.02 + order * 0.04, 0.12 + order * 0.045, time)
        // leaves let go from the foot upwards
        const fall = smooth(0.66 + order * 0.021, 0.76 + order * 0.021, time)
        if (!open || fall === 1)
          continue
        const [x, y] = on(part)
        const size = (112 - 58 * part) * open
        pen.save()
        // Squaring `fall` makes the leaf gather speed; as it nears 1, y nears height + 80, below
        // the picture's edge.
        pen.translate(x + side * fall * 60 + Math.sin(fall * 9) * 26 * fall, y + fall * fall * (height + 80 - y))
        pen.rotate((side * (64 - 26 * part) + fall * side * 150 + sway * 0.4) * Math.PI / 180)
        pen.fillStyle = rgb(ink, (0.4 + 0.26 * part) * (1 - fall * 0.5))
        pen.beginPath()
        pen.moveTo(0, 0)
        pen.bezierCurveTo(size * 0.62, -size * 0.22, size * 0.55, -size * 0.95, 0, -size)
        pen.bezierCurveTo(-size * 0.55, -size * 0.95, -size * 0.62, -size * 0.22, 0, 0)
        pen.fill()
        pen.restore()
      }
    }

    // snow, until the next year's first leaf
    for (let flake = 0; flake < 46; flake++) {
      const shown = smooth(0.82, 0.88, time) * (1 - smooth(0.97, 1, time))
      // Place follows from number and time alone, so a moment gives the same picture whenever it
      // is drawn.
      const [x, y] = [(flake * 173.3 + 24 * Math.sin(time * 40 + flake)) % width, (flake * 97.7 + time * 5200 * (0.7 + flake % 5 * 0.1)) % height]
      pen.fillStyle = `rgb(255 255 255 / ${shown * 0.8})`
      pen.beginPath()
      pen.arc(x, y, 2.5 + flake % 3, 0, 7)
      pen.fill()
    }

    const place = time * terms.length
    const term = terms[Math.min(terms.length - 1, Math.floor(place))]
    pen.fillStyle = rgb([58, 48, 40], 0.78 * smooth(0, 0.14, place % 1) * (1 - smooth(0.86, 1, place % 1)))
    pen.font = '600 38px "Songti SC", "Noto Serif CJK SC", serif'
    ;[...term].forEach((char, index) => pen.fillText(char, 84, 96 + 50 * index))
    return canvas.toDataURL('image/jpeg', 0.96).split(',')[1]
  }
}

await recordFilm('year-of-a-sprig', prepare, { seconds, rate: 12, music: 'pine-moon' })

// Has to wait for the finished film, which it reads. The streams are copied, not encoded anew, and
// all pieces go into spring.mp4, where the playlist finds them by byte range.
execFileSync('ffmpeg', [
  ...['-y', '-loglevel', 'error', '-i', 'year-of-a-sprig.mp4', '-t', seconds / 4, '-c', 'copy', '-f', 'hls', '-hls_time', 9, '-hls_playlist_type', 'vod'],
  ...['-hls_segment_type', 'fmp4', '-hls_flags', 'single_file', '-hls_segment_filename', 'spring.mp4', 'spring.m3u8'],
].map(String), { cwd: media })
