// What the classics describe, drawn: a square for each title below.

import { compositionOf, drawComposition } from '../knowledge/composition.ts'

const side = 664
const ink = '#2a2420'
const quiet = '#8c8479'

/** A point on a circle around the middle. 0 is at the top, 1 comes there again. */
function on(turn: number, radius: number) {
  const angle = 2 * Math.PI * (turn - 0.25)
  return [side / 2 + radius * Math.cos(angle), side / 2 + radius * Math.sin(angle)] as const
}

const write = (text: string, [x, y]: readonly [number, number], size: number, fill = ink) => `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}">${text}</text>`

/** Each phase brings forth the next one and restrains the one after it. */
function drawPhases() {
  const phases = [['木', '#6f8a74'], ['火', '#b9472f'], ['土', '#b08350'], ['金', '#9a917f'], ['水', '#4b6c78']] as const
  const radius = 220
  const arrow = (from: number, to: number, name: string, style: string) => {
    const [[x1, y1], [x2, y2]] = [on(from / 5, radius), on(to / 5, radius)]
    const gap = 66 / Math.hypot(x2 - x1, y2 - y1)
    const [x, y] = [(x2 - x1) * gap, (y2 - y1) * gap]
    return `<path d="M${x1 + x} ${y1 + y}L${x2 - x} ${y2 - y}" marker-end="url(#${name})" ${style}/>`
  }
  const head = (name: string, fill: string) => `<marker id="${name}" viewBox="0 0 10 10" refX="8" refY="5" markerWidth="14" markerHeight="14" markerUnits="userSpaceOnUse" orient="auto"><path d="M0 0L10 5L0 10Z" fill="${fill}"/></marker>`
  return `<defs>${head('birth', '#6f8a74')}${head('check', '#c08a77')}</defs>
    ${phases.map((_, index) => arrow(index, index + 1, 'birth', 'stroke="#6f8a74" stroke-width="4"') + arrow(index, index + 2, 'check', 'stroke="#c08a77" stroke-width="2.5" stroke-dasharray="9 7"')).join('')}
    ${phases.map(([name, fill], index) => {
      const point = on(index / 5, radius)
      return `<circle cx="${point[0]}" cy="${point[1]}" r="50" fill="${fill}"/>${write(name, point, 42, '#fff')}`
    }).join('')}
    <path d="M196 612H246" stroke="#6f8a74" stroke-width="4"/>${write('相生', [282, 612], 26)}
    <path d="M368 612H418" stroke="#c08a77" stroke-width="2.5" stroke-dasharray="9 7"/>${write('相克', [454, 612], 26)}`
}

/** The channels as doors: what opens, what closes, what turns, and the point where each has its root. */
function drawDoors() {
  const rows = [
    ['三阳', '#b08350', [['太阳', '开', '至阴'], ['阳明', '阖', '厉兑'], ['少阳', '枢', '窍阴']]],
    ['三阴', '#4b6c78', [['太阴', '开', '隐白'], ['厥阴', '阖', '大敦'], ['少阴', '枢', '涌泉']]],
  ] as const
  return rows.map(([name, fill, doors], row) => {
    const y = 60 + row * 290
    return write(name, [side / 2, y + 6], 28, fill) + doors.map(([channel, door, root], index) => {
      const x = 44 + index * 196
      return `<rect x="${x}" y="${y + 36}" width="184" height="214" rx="14" fill="${fill}" fill-opacity=".13"/>
        ${write(door, [x + 92, y + 100], 64, fill)}${write(channel, [x + 92, y + 174], 32)}${write(`根起于${root}`, [x + 92, y + 216], 21, quiet)}`
    }).join('')
  }).join('')
}

/** The hours of the day at which each of the six diseases tends to leave. From 巳 on, none of them runs over the edge. */
function drawHours() {
  const diseases = [['太阳', 0, '#b9472f'], ['阳明', 3, '#b08350'], ['太阴', 6, '#9a917f'], ['少阴', 7, '#4b6c78'], ['厥阴', 8, '#6b5f84'], ['少阳', 9, '#6f8a74']] as const
  const x = (hour: number) => 44 + 48 * hour
  return write('《伤寒论》里六经病的“欲解时”', [side / 2, 46], 28, quiet) + [...'巳午未申酉戌亥子丑寅卯辰'].map((hour, index) => `${write(hour, [x(index + 0.5), 108], 28)}<path d="M${x(index + 0.5)} 136V624" stroke="${quiet}" stroke-opacity=".25"/>`).join('')
    + diseases.map(([name, first, fill], row) => `<rect x="${x(first) + 2}" y="${146 + 80 * row}" width="140" height="60" rx="10" fill="${fill}"/>${write(name, [x(first + 1.5), 176 + 80 * row], 30, '#fff')}`).join('')
}

/** Beside an old text, what a formula weighs today. */
function drawWeights(title: string) {
  const formula = title.match(/^(.+)的今用量$/)?.[1]
  if (!formula)
    return
  const chart = drawComposition(compositionOf(formula), side, 390)
  return chart && `${write(formula, [side / 2, 84], 46)}${write('今天常用的一日量，不是书里的“两”', [side / 2, 146], 25, quiet)}
    <g transform="translate(0 182)" text-anchor="start">${chart}</g>${write('给谁用、用多少，由面诊的医生定', [side / 2, 606], 25, quiet)}`
}

const diagrams: Record<string, () => string> = {
  五行的相生与相克: drawPhases,
  三阴三阳的开阖枢: drawDoors,
  六经病的欲解时: drawHours,
}

export function drawDiagram(title: string, width: number, height: number): string | undefined {
  const lines = diagrams[title]?.() ?? drawWeights(title)
  return lines && `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${side} ${side}"><rect width="${side}" height="${side}" fill="#f6f1e7"/><g text-anchor="middle" dominant-baseline="central" font-family="Songti SC, Noto Serif CJK SC, serif">${lines}</g></svg>`
}
