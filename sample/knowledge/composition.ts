// What a formula is made of, as a chart: a bar for the weight of each herb, grouped by what it does there.

import type { Part, Role } from './formulas.ts'
import { formulas } from './formulas.ts'

const width = 664
const height = 390

const inks: Record<Role, string> = { 君: '#8a5a3c', 臣: '#b08350', 佐: '#6f8a74', 使: '#8c8479' }

/** The title of a formula's picture. */
export const compositionOf = (name: string) => `${name}的组成`

export function drawComposition(title: string, pixelWidth: number, pixelHeight: number): string | undefined {
  const parts = formulas.find(({ name }) => compositionOf(name) === title)?.parts
  if (!parts)
    return
  const heaviest = Math.max(...parts.map(([, , , today]) => Number.parseFloat(today)))
  const step = Math.min(60, (height - 48) / parts.length)
  const top = (height - step * parts.length) / 2
  const size = Math.min(25, step * 0.66)
  const row = ([name, role, , today]: Part, index: number) => {
    const y = top + step * (index + 0.5)
    const bar = 300 * Number.parseFloat(today) / heaviest
    const isFirst = parts.findIndex(([, other]) => other === role) === index
    return `
      ${isFirst ? `<text x="36" y="${y}" fill="${inks[role]}" font-weight="600">${role}</text>` : ''}
      <text x="86" y="${y}" fill="#2a2420">${name}</text>
      <rect x="200" y="${y - step * 0.26}" width="${bar}" height="${step * 0.52}" rx="4" fill="${inks[role]}" fill-opacity=".75"/>
      <text x="${212 + bar}" y="${y}" fill="#6f665f">${today}</text>`
  }
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${pixelWidth}" height="${pixelHeight}" viewBox="0 0 ${width} ${height}">
    <rect width="${width}" height="${height}" fill="#f6f1e7"/>
    <g font-size="${size}" dominant-baseline="central" font-family="PingFang SC, Noto Sans CJK SC, sans-serif">${parts.map(row).join('')}</g>
  </svg>`
}
