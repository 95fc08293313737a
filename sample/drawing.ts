// Every picture that the sample servers show is drawn from its title: no picture files needed.

import { drawCertificate } from './camps/certificate-drawing.ts'
import { drawDiagram } from './classics/diagrams.ts'
import { anySprig, drawCover } from './covers.ts'
import { drawComposition } from './knowledge/composition.ts'
import { drawPortrait } from './portraits.ts'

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
    // on a phone, smaller letters could not be read
    line(below, 0.315 + 0.204 * lines.length - 0.01, Math.max(0.0855, 21 / unit), 'fill="#6f665f" font-family="PingFang SC, Noto Sans CJK SC, sans-serif"'),
  ].join('')
}

/** A `label`, be it empty, keeps one side of the picture quiet. Whoever teaches here has a face instead, and the label above it. */
export function draw(title: string, width: number, height: number, label?: string): string {
  if (height > 2 * width)
    return drawSeal(title, width, height)
  if (height > width && title.startsWith('《'))
    return drawBook(title.slice(1, -1), width, height)
  if (title.startsWith('@'))
    return drawCover(title.slice(1), width, height, undefined, anySprig)
  const drawing = drawPortrait(title, width, height, Boolean(label)) ?? drawComposition(title, width, height) ?? drawDiagram(title, width, height) ?? drawCertificate(title, width, height) ?? drawCover(title, width, height, label)
  return label ? `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${drawing}${write(label, width, height)}</svg>` : drawing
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
    ${drawCover(title, width, height, '', anySprig)}
    <path d="M${width * 0.93} 0V${height}${stitches.join('')}" stroke="#fff" stroke-opacity=".75" stroke-width="${width * 0.012}" fill="none"/>
    <rect x="${left}" y="${top}" width="${slipWidth}" height="${slipHeight}" fill="#fffdf9" stroke="#2a2420" stroke-opacity=".35" stroke-width="${width * 0.006}"/>
    <g fill="#2a2420" font-size="${size}" font-weight="600" text-anchor="middle" font-family="Songti SC, Noto Serif CJK SC, serif">${words.join('')}</g>
  </svg>`
}
