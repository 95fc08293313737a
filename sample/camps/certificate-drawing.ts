// Certificates of the private school: written from the right, as in old books. The app writes the name into the first column.

import dayjs from 'dayjs'

/**
 * Taken from the keys of kinds, so code that picks a certificate by this type can only name one
 * that can be drawn.
 */
export type CertificateKind = keyof typeof kinds

/** Where the first column begins, and what follows it. */
const kinds = {
  毕业证书: { top: 214, right: 78, columns: ['在青穹医塾伤寒研读班', '修完全部课业', '准予毕业'] },
  学业证明: { top: 330, right: 68, columns: ['是青穹医塾伤寒研读班', '在读的学员', '特此证明'] },
}

/**
 * Position equals value, as today looks digits up by index.
 */
const digits = '〇一二三四五六七八九'

/** The month in which it is looked at, as old books write it. */
function today() {
  // Goes digit by digit, so 2031 reads 二〇三一.
  const year = [...dayjs().format('YYYY')].map(digit => digits[Number(digit)]).join('')
  // month() counts from 0, which matches the list: January picks 一.
  return `${year}年${['一', '二', '三', '四', '五', '六', '七', '八', '九', '十', '十一', '十二'][dayjs().month()]}月`
}

/**
 * Sets each character below the last, 1.16 sizes apart. At size 36 from top 214, the first
 * baseline is 245.68 and the next 41.76 lower.
 */
function column(text: string, x: number, top: number, size: number, style = '') {
  return [...text].map((char, index) => `<text x="${x}" y="${top + size * (0.88 + 1.16 * index)}" font-size="${size}" ${style}>${char}</text>`).join('')
}

/** A sprig that grows from the lower left. */
function sprig() {
  const leaves = Array.from({ length: 7 }, (_, index) => {
    // Leaves climb, drift to the right and shrink: from (112, 900) at size 92 to (274, 588) at
    // size 50.
    const [x, y, size] = [112 + index * 15 + index * index * 2, 900 - index * 52, 92 - index * 7]
    return [-58 + index * 5, 66 - index * 4].map(turn => `<path transform="translate(${x} ${y}) rotate(${turn})" d="M0 0C${size * 0.3} ${-size * 0.3} ${size * 0.26} ${-size * 0.8} 0 ${-size}C${-size * 0.26} ${-size * 0.8} ${-size * 0.3} ${-size * 0.3} 0 0Z"/>`).join('')
  })
  return `<g fill="#8a6a45" fill-opacity=".13"><path d="M92 985C112 880 140 700 280 560" fill="none" stroke="#8a6a45" stroke-opacity=".2" stroke-width="4"/>${leaves.join('')}</g>`
}

/**
 * Width and height only scale the picture, since coordinates follow the 750 by 1050 viewBox. An
 * unknown title gives undefined.
 */
export function drawCertificate(title: string, width: number, height: number): string | undefined {
  const kind = kinds[title as CertificateKind]
  if (!kind)
    return
  const { top, right, columns } = kind
  // Centre of the column left free for the name. For 毕业证书 it is 750 - 78 - 32 = 640, so the texts
  // stand at 570, 500 and 430, and the date at 332.
  const first = 750 - right - 32
  const date = first - 70 * (columns.length + 1.4)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 750 1050">
    <rect width="750" height="1050" fill="#f9f3e8"/>
    <circle cx="180" cy="${top + 132}" r="84" fill="#f1e4cf"/>
    ${sprig()}
    <g fill="none" stroke="#b58a57"><rect x="24" y="24" width="702" height="1002" rx="6" stroke-width="5"/><rect x="36" y="36" width="678" height="978" rx="3" stroke-width="1.5"/></g>
    <g fill="#2a2420" text-anchor="middle" font-family="Songti SC, Noto Serif CJK SC, serif">
      <text x="375" y="${top - 84}" font-size="62" font-weight="700" letter-spacing="18" dx="9">${title}</text>
      ${columns.map((text, index) => column(text, first - 70 * (index + 1), top, 36)).join('')}
      ${column(today(), date, top + 236, 26, 'fill="#6f665f"')}
    </g>
    <g transform="translate(${date - 122} ${top + 420}) rotate(-3)"><rect width="92" height="92" rx="8" fill="#b9472f"/><g fill="#fff" text-anchor="middle" font-weight="700" font-family="Songti SC, Noto Serif CJK SC, serif">${column('青穹', 67, 8, 34)}${column('医塾', 26, 8, 34)}</g></g>
  </svg>`
}
