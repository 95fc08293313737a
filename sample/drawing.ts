// Covers drawn from a title: a sprig on tinted paper. Any title gets its own, no picture files needed.

import { drawCertificate } from './camps/certificate-drawing.ts'
import { drawDiagram } from './classics/diagrams.ts'
import { drawComposition } from './knowledge/composition.ts'
import { drawPortrait } from './portraits.ts'

const tints = [
  ['#e9dcc9', '#8a6a45'],
  ['#dfe5dc', '#4e7361'],
  ['#f0ddd3', '#a1543f'],
  ['#e3dfe9', '#6b5f84'],
  ['#e8e2d2', '#7d7340'],
  ['#d9e3e6', '#4b6c78'],
] as const

/** Numbers between 0 and 1 that are the same for the same text. */
function randomFrom(text: string) {
  let hash = 2166136261
  for (const char of text)
    hash = Math.imul(hash ^ char.codePointAt(0)!, 16777619)
  return () => {
    hash ^= hash << 13
    hash ^= hash >>> 17
    hash ^= hash << 5
    return (hash >>> 0) / 2 ** 32
  }
}

const leafShapes = [
  (size: number) => `M0 0C${size * 0.35} ${-size * 0.3} ${size * 0.3} ${-size * 0.8} 0 ${-size}C${-size * 0.3} ${-size * 0.8} ${-size * 0.35} ${-size * 0.3} 0 0Z`,
  (size: number) => `M0 0C${size * 0.18} ${-size * 0.4} ${size * 0.12} ${-size * 0.9} 0 ${-size * 1.15}C${-size * 0.12} ${-size * 0.9} ${-size * 0.18} ${-size * 0.4} 0 0Z`,
  (size: number) => `M0 0C${size * 0.5} ${-size * 0.2} ${size * 0.45} ${-size * 0.75} 0 ${-size * 0.82}C${-size * 0.45} ${-size * 0.75} ${-size * 0.5} ${-size * 0.2} 0 0Z`,
]

const escape = (text: string) => text.replace(/[<&]/g, char => `&#${char.charCodeAt(0)};`)

/** Lines of a title, then after an empty one what stands below it, on the quiet side. */
function write(label: string, width: number, height: number) {
  const [title = '', below = ''] = label.split('\n\n')
  const lines = title.split('\n')
  const unit = Math.max(Math.min(height, width * 0.6), width * 0.34)
  // an opening mark stands flush with the lines below
  const line = (text: string, y: number, size: number, style: string) => `<text x="${unit * (0.145 - (/^[《“]/.test(text) ? size / 2 : 0))}" y="${unit * y}" font-size="${unit * size}" ${style}>${escape(text)}</text>`
  return [
    ...lines.map((text, index) => line(text, 0.315 + 0.204 * index, 0.145, 'fill="#2a2420" font-weight="600" letter-spacing=".04em" font-family="Songti SC, Noto Serif CJK SC, serif"')),
    line(below, 0.315 + 0.204 * lines.length - 0.01, 0.0855, 'fill="#6f665f" font-family="PingFang SC, Noto Sans CJK SC, sans-serif"'),
  ].join('')
}

/** A `label`, be it empty, keeps one side of the picture quiet. Whoever teaches here has a face instead, and the label above it. */
export function draw(title: string, width: number, height: number, label?: string): string {
  if (height > 2 * width)
    return drawSeal(title, width, height)
  if (height > width && title.startsWith('《'))
    return drawBook(title.slice(1, -1), width, height)
  const portrait = drawPortrait(title, width, height, Boolean(label))
  if (portrait && label)
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${portrait}${write(label, width, height)}</svg>`
  return portrait ?? drawComposition(title, width, height) ?? drawDiagram(title, width, height) ?? drawCertificate(title, width, height) ?? drawSprig(title, width, height, label)
}

/** A narrow picture bears its title as a seal. */
function drawSeal(title: string, width: number, height: number) {
  const size = Math.min(width * 0.56, height * 0.8 / title.length)
  const words = [...title].map((char, index) => `<text x="${width / 2}" y="${height / 2 + size * (1.14 * (index - (title.length - 1) / 2) + 0.36)}">${escape(char)}</text>`)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><rect x="${width * 0.06}" y="${width * 0.06}" width="${width * 0.88}" height="${height - width * 0.12}" rx="${width * 0.12}" fill="none" stroke="#b9472f" stroke-width="${width * 0.05}"/><g fill="#b9472f" font-size="${size}" font-weight="600" text-anchor="middle" font-family="Songti SC, Noto Serif CJK SC, serif">${words.join('')}</g></svg>`
}

/** A book bears its title on a slip, as thread-bound ones do, and its binding on the right. */
function drawBook(title: string, width: number, height: number) {
  const [left, top, slipWidth, slipHeight] = [width * 0.09, height * 0.06, width * 0.24, height * 0.66]
  const size = Math.min(slipWidth * 0.7, slipHeight * 0.88 / title.length)
  const words = [...title].map((char, index) => `<text x="${left + slipWidth / 2}" y="${top + slipHeight / 2 + size * (1.08 * (index - (title.length - 1) / 2) + 0.36)}">${escape(char)}</text>`)
  const stitches = [0, 0.25, 0.5, 0.75, 1].map(part => `M${width * 0.93} ${height * (0.06 + 0.88 * part)}H${width}`)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">
    ${drawSprig(title, width, height, '')}
    <path d="M${width * 0.93} 0V${height}${stitches.join('')}" stroke="#fff" stroke-opacity=".75" stroke-width="${width * 0.012}" fill="none"/>
    <rect x="${left}" y="${top}" width="${slipWidth}" height="${slipHeight}" fill="#fffdf9" stroke="#2a2420" stroke-opacity=".35" stroke-width="${width * 0.006}"/>
    <g fill="#2a2420" font-size="${size}" font-weight="600" text-anchor="middle" font-family="Songti SC, Noto Serif CJK SC, serif">${words.join('')}</g>
  </svg>`
}

function drawSprig(title: string, width: number, height: number, label?: string): string {
  const random = randomFrom(title)
  // the first numbers of similar titles are alike
  for (let i = 0; i < 5; i++)
    random()
  const [paper, ink] = tints[Math.floor(random() * tints.length)]!
  // beside a label the sprig keeps to the right edge and the moon stays away
  const isLabelled = label !== undefined
  // in a tall picture it stays below the label
  const scale = Math.min(height, width * 1.3)
  // its leaves need room on both sides
  const x = Math.min(width * (isLabelled ? 0.84 : 0.62 + random() * 0.2), width - scale * 0.28)
  const y = height * 1.02
  const lean = isLabelled ? 0.12 : (random() - 0.6) * 0.5
  const length = scale * (isLabelled ? 0.78 : 0.82 + random() * 0.12)
  const leaf = leafShapes[Math.floor(random() * leafShapes.length)]!
  const on = (part: number) => [x + lean * length * part * part, y - length * part] as const

  const pairs = 5 + Math.floor(random() * 3)
  let leaves = ''
  for (let pair = 1; pair <= pairs; pair++) {
    const part = 0.22 + 0.74 * pair / pairs
    const [leafX, leafY] = on(part)
    const size = scale * (0.3 - 0.15 * part) * (0.9 + random() * 0.2)
    for (const side of [-1, 1])
      leaves += `<path transform="translate(${leafX} ${leafY}) rotate(${side * (52 - 22 * part) + lean * 30})" d="${leaf(size)}" fill="${ink}" fill-opacity="${0.34 + 0.3 * part}"/>`
  }
  const moon = isLabelled ? '' : `<circle cx="${width * (0.24 + random() * 0.12)}" cy="${height * 0.3}" r="${height * 0.15}" fill="#fff" fill-opacity=".5"/>`
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" preserveAspectRatio="xMidYMid slice"><rect width="${width}" height="${height}" fill="${paper}"/>${moon}<path d="M${x} ${y}Q${on(0.5)} ${on(1)}" stroke="${ink}" stroke-width="${scale * 0.012}" stroke-opacity=".75" fill="none"/>${leaves}${label ? write(label, width, height) : ''}</svg>`
}
