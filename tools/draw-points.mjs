// Draws the films of two acupoints, sample/media/zusanli.mp4 and neiguan.mp4: the limb, the landmark, the measure, the point.
import { recordFilm } from './record-film.mjs'

/** Runs in the browser. Everything is measured in 寸 from the landmark, so the point falls where it belongs. */
function prepareWith(name) {
  const [width, height] = [960, 540]
  const canvas = Object.assign(document.body.appendChild(document.createElement('canvas')), { width, height })
  const pen = canvas.getContext('2d')
  const smooth = (from, to, value) => {
    const part = Math.min(1, Math.max(0, (value - from) / (to - from)))
    return part * part * (3 - 2 * part)
  }
  const skin = '#ecd2b8'
  const line = 'rgb(138 94 66 / 55%)'
  const ink = '#3a3028'
  const accent = '#a1543f'
  const measure = '#4e7361'

  const shape = (path, fill, stroke, thickness = 0.06) => {
    const outline = new Path2D(path)
    if (fill) {
      pen.fillStyle = fill
      pen.fill(outline)
    }
    if (stroke) {
      pen.strokeStyle = stroke
      pen.lineWidth = thickness
      pen.stroke(outline)
    }
  }
  const spot = (x, y, size, colour, alpha = 1) => {
    pen.save()
    pen.globalAlpha *= alpha
    pen.fillStyle = colour
    pen.beginPath()
    pen.arc(x, y, size, 0, 7)
    pen.fill()
    pen.restore()
  }
  /** A point that calls attention to itself. */
  const beacon = (x, y, seconds, colour) => {
    const wave = seconds / 1.6 % 1
    spot(x, y, 0.16 + 0.55 * wave, colour, 0.35 * (1 - wave))
    spot(x, y, 0.17, colour)
  }
  const write = (text, x, y, size, colour, align = 'left') => {
    pen.font = `600 ${size}px "Songti SC", "Noto Serif CJK SC", serif`
    pen.fillStyle = colour
    pen.textAlign = align
    pen.fillText(text, x, y)
  }
  /** Draws with this strength, and leaves the pen as it was. */
  const shown = (alpha, draw) => {
    if (!alpha)
      return
    pen.save()
    pen.globalAlpha *= alpha
    draw()
    pen.restore()
  }

  // a right leg from the front, sitting: its outer side is on the left. The dimple below the kneecap is at 0 0, the ankle 16 寸 below.
  const leg = {
    title: '足三里',
    steps: [
      [0, ['坐稳，膝盖弯着，', '脚踩平。']],
      [5, ['膝盖骨的外下方，', '有一个小窝，叫犊鼻。']],
      [11, ['从小窝往下，', '四指并拢，是三寸。']],
      [18, ['再摸到小腿正面的骨棱，', '往外侧一横指。']],
      [25, ['就是这里。', '往下按会发酸，', '不会硌到骨头。']],
    ],
    caption: [64, 190],
    draw(seconds) {
      // the camera comes closer once the whole leg has been seen
      const near = smooth(3.5, 6.5, seconds)
      pen.translate(680 - 30 * near, 92 + 78 * near)
      pen.scale(22 + 34 * near, 22 + 34 * near)

      // foot, lower leg, and the cloth over the thigh
      shape('M-.4 15.2C-.9 16.6-1.7 18.4-1.6 19.5C-1.3 20.6 2.9 20.6 3.2 19.4C3.3 18.2 2.6 16.6 2.3 15.200Z', skin, line)
      shape('M-1.3-2.4C-1.7-.9-1.35.5-1.45 2C-1.75 4.5-1.5 7-1 9.500C-.6 12-.45 14-.6 15.6C0 16.4 2 16.4 2.55 15.5C2.3 13.5 2.75 11.5 3.3 9C3.8 6.5 3.65 4 3.25 2C3.1.5 3.5-.9 3.1-2.4C2.5-4.2-.7-4.2-1.3-2.4Z', skin, line)
      shape('M-2.1-1.9C-1.5-3 3.3-3 3.9-1.9C4.4-4.5 3.9-7 .9-7S-2.6-4.5-2.1-1.9Z', '#6f8a8e')
      // kneecap, its ligament, and the two dimples beside that
      shape('M.95-1.95C1.9-1.95 2.15-1.2 1.85-.6C1.6-.15 1.25.05.95.05S.3-.15.05-.6C-.25-1.2 0-1.95.95-1.95Z', 'rgb(255 255 255 / 28%)', line)
      shape('M.62.1L.72 1.3M1.28.1L1.18 1.3', '', line)
      spot(0, 0, 0.26, '#c79f7c', 0.5)
      spot(1.9, 0, 0.26, '#c79f7c', 0.5)

      shown(smooth(18, 19.5, seconds), () => shape('M.95 1.3C.85 2.5.85 4 .95 6C1 9 1.050 12 1.1 14.5', '', '#f8efe2', 0.22))

      // four fingers, the index finger's upper edge at the dimple
      shown(smooth(11.5, 12.5, seconds) * (1 - smooth(17, 18, seconds)), () => {
        pen.translate(smooth(11.5, 13, seconds) - 1, 0)
        const reach = [0.9, 1.35, 1.1, 0.35]
        reach.forEach((tip, index) => {
          shape(`M-5 ${0.75 * index}H${tip}a.375.375 0 0 1 0 .75H-5Z`, '#e0b996', line, 0.04)
          shape(`M${tip - 0.15} ${0.75 * index + 0.18}h.25a.195.195 0 0 1 0 .39h-.25z`, '#f3dfcd')
        })
      })
      shown(smooth(13.5, 14.5, seconds), () => {
        shape('M2.2 0H4.1M2.2 3H4.1M3.9 0V3', '', measure, 0.05)
        write('3寸', 4.15, 1.75, 0.62, measure)
      })

      // one finger's breadth from the ridge of the shin
      shown(smooth(20.5, 21.5, seconds) * (1 - smooth(25, 26, seconds)), () => {
        shape('M.9 3V2.55M.12 3V2.55M.9 2.7H.12', '', accent, 0.06)
        write('一横指', 0.5, 2.4, 0.42, accent, 'center')
      })
      shown(smooth(5.5, 6.5, seconds) * (1 - 0.55 * smooth(25, 26, seconds)), () => {
        beacon(0, 0, seconds < 11 ? seconds : 0, measure)
        shape('M-.3-.1L-1.7-.5', '', measure, 0.03)
        write('犊鼻', -1.85, -0.4, 0.55, measure, 'right')
      })
      shown(smooth(22.5, 23.5, seconds), () => {
        beacon(0.12, 3, seconds, accent)
        shape('M-.25 3H-1.7', '', accent, 0.03)
        write('足三里', -1.85, 3.22, 0.62, accent, 'right')
      })
    },
  }

  // a left forearm with the palm up, the thumb's side above. The crease of the wrist is at 0 0, that of the elbow 12 寸 to the left.
  const arm = {
    title: '内关',
    steps: [
      [0, ['手心朝上，手腕放松。找到最靠近手掌的那条腕横纹。']],
      [6, ['从肘横纹到腕横纹，不论手臂长短，都是十二寸。']],
      [13, ['从腕横纹往上量两寸，约两个拇指的宽度。']],
      [20, ['轻轻握拳，中间会浮起两条筋。']],
      [25, ['两条筋之间，就是内关。用拇指轻轻按。']],
    ],
    caption: [64, 132],
    draw(seconds) {
      const near = smooth(13, 16, seconds)
      pen.translate(596 + 24 * near, 340)
      pen.scale(38 + 32 * near, 38 + 32 * near)

      // thumb, palm and arm in one, then the fingers
      shape('M.9-1.2C1.9-2.1 3-3 4.1-3.4C4.8-3.6 5.2-3 4.7-2.6C4-2 3.4-1.2 3-.5Z', skin, line)
      const fingers = [[-1.62, 8.1], [-0.67, 8.6], [0.28, 8.2], [1.23, 7.1]]
      shape('M-14-2.15C-11-2.35-7.5-2.1-4-1.55C-2-1.3-.8-1.28 0-1.28C1-1.3 2.2-1.75 4.2-1.62C4.7-.8 4.8 1.1 4.3 2.05C3 2.1 1.2 1.6 0 1.28C-.8 1.25-2 1.3-4 1.6C-7.5 2.2-11 2.35-14 2.2Z', skin, line)
      for (const [y, tip] of fingers) {
        shape(`M4 ${y}H${tip}a.41.41 0 0 1 0 .82H4`, skin)
        shape(`M4.24 ${y}H${tip}a.41.41 0 0 1 0 .82H4.24`, '', line)
      }
      // the hand's folds, and the creases
      shape('M4 .75C3.2 1 2.4.95 1.7.6M4.1-.25C3.2 0 2.1-.1 1.4.3M4-.8C2.6-.95 1.6-.4.7.2', '', line, 0.045)
      shape('M0-1.2Q.12 0 0 1.2M-.35-1.15Q-.22 0-.35 1.15', '', line, 0.05)
      shape('M-12-2.2Q-11.8 0-12 2.2', '', line, 0.05)

      shown(smooth(1.5, 2.5, seconds) * (1 - smooth(6, 7, seconds)), () => shape('M0-1.2Q.12 0 0 1.2', '', accent, 0.11))

      shown(smooth(6.5, 7.5, seconds) * (1 - smooth(13, 14, seconds)), () => {
        const end = -12 * smooth(7, 10.5, seconds)
        shape(`M0 2.75H${end}`, '', measure, 0.06)
        for (let cun = 0; cun >= end; cun--)
          shape(`M${cun} 2.5V3`, '', measure, 0.06)
        shown(smooth(10.5, 11.3, seconds), () => write('12寸', -6, 3.75, 0.72, measure, 'center'))
      })

      // the tendons: that of the long palmar muscle in the middle, the radial flexor's on the thumb's side
      shown(0.16 + 0.84 * smooth(20.5, 22, seconds), () => {
        shape('M.2.1C-2 .12-4 .1-6.5 0', '', '#fbf3e8', 0.2)
        shape('M.2-.52C-2-.5-4-.42-6.5-.3', '', '#fbf3e8', 0.2)
        shape('M.2.22C-2 .24-4 .22-6.5.1M.2-.4C-2-.38-4-.3-6.5-.2', '', line, 0.03)
      })

      shown(smooth(14.5, 15.5, seconds), () => {
        shape('M0 1.75H-2M0 1.55V1.95M-1 1.6V1.9M-2 1.55V1.95', '', measure, 0.05)
        write('2寸', -1, 2.45, 0.5, measure, 'center')
      })
      // two thumbs side by side, each 寸 wide
      shown(smooth(16, 17, seconds) * (1 - smooth(19.3, 20.2, seconds)), () => {
        for (const x of [-1, -2]) {
          shape(`M${x} 3.6V.1a.5.5 0 0 1 1 0V3.6Z`, '#e0b996', line, 0.04)
          shape(`M${x + 0.25} .4v-.3a.25.25 0 0 1 .5 0v.3q-.25.12-.5 0z`, '#f3dfcd')
        }
      })

      shown(smooth(25, 26, seconds), () => {
        beacon(-2, -0.2, seconds, accent)
        write('内关', -2, -0.85, 0.6, accent, 'center')
      })
    },
  }

  const { title, steps, caption: [x, y], draw } = { leg, arm }[name]
  return (time) => {
    const seconds = time * 32
    pen.setTransform(1, 0, 0, 1, 0, 0)
    pen.fillStyle = '#f3ecdf'
    pen.fillRect(0, 0, width, height)
    pen.lineCap = pen.lineJoin = 'round'
    pen.save()
    draw(seconds)
    pen.restore()
    write(title, 64, 84, 40, ink)
    steps.forEach(([start, lines], index) => {
      const end = steps[index + 1]?.[0] ?? 99
      shown(smooth(start, start + 0.6, seconds) * (1 - smooth(end - 0.5, end, seconds)), () =>
        lines.forEach((text, row) => write(text, x, y + 42 * row, 27, ink)))
    })
    return canvas.toDataURL('image/jpeg', 0.96).split(',')[1]
  }
}

for (const [file, name, music] of [['zusanli', 'leg', 'bamboo-spring'], ['neiguan', 'arm', 'morning-mist']])
  await recordFilm(file, `() => (${prepareWith})('${name}')`, { seconds: 32, rate: 12, music })
