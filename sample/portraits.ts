// Faces of the people who teach, drawn like the covers: few shapes, quiet colours.

interface Look {
  paper: string
  hair: string
  clothes: string
  cut: keyof typeof cuts
  glasses?: true
  /** How deep the lines beside the mouth are. */
  age: number
  beard?: string
}

/** What lies behind the head, and what falls over the forehead. */
const cuts = {
  short: ['', 'M38 52C36 32 46 25 61 25S85 33 82 52C80 44 76 40 70 39C60 42 48 40 43 42C40 45 39 48 38 52Z'],
  receding: ['', 'M38 54C35 34 46 26 60 26S85 34 82 54C80 46 79 42 75 38C68 33 52 33 45 38C41 42 40 46 38 54Z'],
  parted: ['', 'M38 54C35 31 48 23 63 24C79 25 86 37 82 54C81 46 78 42 74 39C64 40 55 37 51 33C49 39 41 43 38 54Z'],
  bun: ['M60 10a10 9 0 1 1-.1 0ZM36 58C34 34 46 24 60 24S86 34 84 58Z', 'M38 55C36 34 48 27 60 27S84 34 82 55C80 46 72 39 60 34C48 39 40 46 38 55Z'],
  bob: ['M35 74C30 36 42 22 60 22S90 36 85 74C80 78 74 77 72 74H48C46 77 40 78 35 74Z', 'M38 56C36 34 48 26 62 26S85 36 82 56C80 48 77 43 72 38C62 44 48 44 42 45C40 48 39 52 38 56Z'],
  long: ['M34 92C38 74 31 22 60 22S82 74 86 92C78 97 42 97 34 92Z', 'M38 57C35 34 48 26 60 26S85 34 82 57C80 47 74 40 66 33C60 42 46 44 42 47C40 50 39 53 38 57Z'],
  cap: ['M36 40C35 22 39 11 46 10H74C81 11 85 22 84 40Z', 'M36 48C35 40 35 30 37 24H83C85 30 85 40 84 48C72 42 48 42 36 48Z'],
  skullcap: ['M60 7a4 4 0 1 0 .1 0Z', 'M36 47C35 23 46 14 60 14S85 23 84 47C72 41 48 41 36 47Z'],
}

const looks: Record<string, Look> = {
  周文海: { paper: '#dfe5dc', hair: '#b9b6ae', clothes: '#4e7361', cut: 'receding', glasses: true, age: 0.5 },
  林素芬: { paper: '#e8e2d2', hair: '#6d655c', clothes: '#f6f2ea', cut: 'bun', age: 0.38 },
  何志诚: { paper: '#d9e3e6', hair: '#3d3a37', clothes: '#4b6c78', cut: 'short', age: 0.3 },
  许晓梅: { paper: '#f0ddd3', hair: '#4a3a31', clothes: '#a1543f', cut: 'bob', age: 0.16 },
  宋立新: { paper: '#e9dcc9', hair: '#8d877e', clothes: '#8a6a45', cut: 'parted', age: 0.45 },
  郑慧敏: { paper: '#e3dfe9', hair: '#3a302c', clothes: '#f6f2ea', cut: 'long', glasses: true, age: 0.1 },
  陶俊杰: { paper: '#e8e2d2', hair: '#2f2b29', clothes: '#6b5f84', cut: 'parted', glasses: true, age: 0 },
  // as books picture them, in the caps of their times
  许叔微: { paper: '#dfe5dc', hair: '#3f3a36', clothes: '#7d8f86', cut: 'cap', age: 0.4, beard: '#6d655c' },
  李东垣: { paper: '#e9dcc9', hair: '#4b4038', clothes: '#8a6a45', cut: 'cap', age: 0.5, beard: '#a39c92' },
  徐灵胎: { paper: '#d9e3e6', hair: '#33404a', clothes: '#4b6c78', cut: 'skullcap', age: 0.5, beard: '#d5d0c8' },
}

/** The portrait of somebody who is known here by name. It fills the picture, or stands at its foot and leaves room above. */
export function drawPortrait(name: string, width: number, height: number, isStanding = false) {
  const look = looks[name]
  if (!look)
    return
  const { paper, hair, clothes, cut, glasses, age, beard } = look
  const [back, front] = cuts[cut]
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="12 6 96 96" preserveAspectRatio="${isStanding ? 'xMidYMax meet' : 'xMidYMid slice'}">
    <rect y="-120" width="120" height="240" fill="${paper}"/>
    <path d="${back}" fill="${hair}"/>
    <path d="M12 120C14 99 34 91 50 88H70C86 91 106 99 108 120Z" fill="${clothes}"/>
    <path d="M51 72H69V88Q60 100 51 88Z" fill="#dcb799"/>
    <path d="M50 87 60 101 70 87" fill="none" stroke="#2a2420" stroke-opacity=".25" stroke-width="1.6"/>
    <path d="M39 52a4 5 0 1 0 1 11M81 52a4 5 0 1 1-1 11" fill="#e3c0a3"/>
    <path d="M39 50C39 34 48 28 60 28S81 34 81 50C81 68 72 80 60 80S39 68 39 50Z" fill="#eccdb2"/>
    <path d="${front}" fill="${hair}"/>
    ${beard ? `<path d="M52 76C53 88 56 98 60 105C64 98 67 88 68 76Q60 81 52 76ZM59 66C54 65 50 69 47 77C52 74 56 71 59 69ZM61 66C66 65 70 69 73 77C68 74 64 71 61 69Z" fill="${beard}"/><path d="M36 37Q60 31 84 37" fill="none" stroke="#fff" stroke-opacity=".28" stroke-width="1.6"/>` : ''}
    <g fill="none" stroke="#3b302a" stroke-linecap="round">
      <path d="M47 49.5q4-2 8 0M65 49.5q4-2 8 0" stroke="${hair}" stroke-width="1.6"/>
      <path d="M48.500 55.500q2.500-1.800 5 0M66.500 55.500q2.500-1.800 5 0" stroke-width="1.8"/>
      <path d="M60 56l-1.500 7h2.500" stroke-opacity=".35"/>
      <path d="M54.500 69.500q5.500 3.800 11 0" stroke="#9a5f4e" stroke-width="1.5"/>
      <path d="M51 64q-2.500 3-2 6M69 64q2.500 3 2 6M44.500 58l-2 1.500M75.500 58l2 1.500" stroke-opacity="${age}"/>
      ${glasses ? '<path d="M44.500 56a6.500 5.500 0 1 0 13 0a6.500 5.500 0 1 0-13 0M62.500 56a6.500 5.500 0 1 0 13 0a6.500 5.500 0 1 0-13 0M57.500 55.500q2.500-1.500 5 0" stroke-opacity=".7"/>' : ''}
    </g>
  </svg>`
}
