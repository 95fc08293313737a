// Covers: what a title speaks of, drawn on tinted paper, and a short word beside it. No picture files needed.

import { motifs } from './motifs.ts'

const inks = {
  bronze: ['#e9dcc9', '#8a6a45'],
  jade: ['#dfe5dc', '#4e7361'],
  clay: ['#f0ddd3', '#a1543f'],
  plum: ['#e3dfe9', '#6b5f84'],
  olive: ['#e8e2d2', '#7d7340'],
  mist: ['#d9e3e6', '#4b6c78'],
} as const

type Ink = keyof typeof inks
type Motif = keyof typeof motifs | 'sprig'

/** Each thing with the papers that suit it, and the words it stands for. `words in a title=word` where the title has none that is short enough. */
const subjects: [Motif, Ink[], string][] = [
  ['sprig', ['jade', 'olive'], '本草 半夏 柴胡 木通 青蒿 认药 叫这个名字=药名 夏枯草'],
  ['root', ['bronze', 'olive', 'clay'], '人参 都有“参”=参 三七 药材'],
  ['orange', ['clay', 'bronze'], '陈皮 冰箱里=食养 便秘'],
  ['peony', ['clay', 'plum'], '芍药 女性 月经 更年期'],
  ['planter', ['jade', 'olive'], '薄荷'],
  ['bowl', ['mist', 'clay', 'bronze'], '桂枝汤 热粥 养胃 绿豆 姜水'],
  ['tea', ['clay', 'jade'], '菊花茶'],
  ['pot', ['clay', 'bronze', 'plum'], '煎药 药煎对=煎药 汤头'],
  ['mortar', ['jade', 'plum', 'bronze'], '逍遥散 玉屏风 麻沸散 厨房'],
  ['cabinet', ['olive', 'bronze'], '药柜 药铺 中药房=药房 医典 药性赋=药性'],
  ['scale', ['mist', 'bronze', 'plum'], '配伍 十八反 一两'],
  ['gourd', ['olive', 'jade', 'clay'], '地黄丸 大医精诚=大医 大医 千金要方=千金 治未病'],
  ['pills', ['mist', 'plum', 'jade'], '西药 华法林 降压药 药箱 药盒'],
  ['needle', ['mist', 'plum'], '针灸 取穴 下针 怕针 歌赋 足三里 二十个穴=取穴'],
  ['hand', ['bronze', 'clay', 'olive'], '十四经 十四条经=十四经 十二经脉=经脉 一寸 合谷 穴位 腧穴'],
  ['moxa', ['olive', 'jade'], '艾灸'],
  ['pillow', ['jade', 'plum', 'mist'], '脉学 自己的脉=脉 望闻问切=四诊 临证'],
  ['tongue', ['clay'], '舌头'],
  ['slips', ['olive', 'jade', 'bronze'], '伤寒 经典 金匮 一条原文=原文 读原文=原文 太阳病'],
  ['scroll', ['mist', 'bronze', 'plum'], '素问 内经 黄帝 温病 一证 胡屠户=范进'],
  ['book', ['plum', 'jade', 'bronze'], '竖排 读方 借书 读一条=条文 课外读物=课外'],
  ['brush', ['jade', 'mist', 'bronze'], '病案 病历 一篇序=序 写这本书=自序 繁体字 规培 抄写'],
  ['mountain', ['mist', 'jade'], '四气 零基础=入门 太阳走到厥阴=六经 训练营'],
  ['rain', ['mist', 'jade'], '湿气 七十二候=节气'],
  ['lamp', ['plum', 'mist'], '睡不着 睡前 凌晨 早睡'],
  ['rattle', ['clay', 'bronze'], '孩子 小孩 孩子咳嗽=咳嗽 孩子发烧=发烧 不吃饭=吃饭 不爱吃饭=吃饭'],
  ['exercise', ['mist', 'jade', 'olive'], '八段锦 脖子和腰=颈腰 不用针'],
]

const keys = subjects.flatMap(([motif, papers, words]) => words.split(' ').map((entry) => {
  const [key, word = key] = entry.split('=') as [string, string?]
  return { key, word, motif, papers }
})).sort((one, other) => other.key.length - one.key.length)

/** A sprig without a word is there for everything else. */
export const anySprig = { word: '', motif: 'sprig' as Motif, papers: Object.keys(inks) as Ink[] }

/** By the longest words that the title holds. */
export const subjectOf = (title: string) => keys.find(({ key }) => title.includes(key)) ?? anySprig

/** Numbers between 0 and 1 that are the same for the same text. */
function randomFrom(text: string) {
  let hash = 2166136261
  for (const char of text)
    hash = Math.imul(hash ^ char.codePointAt(0)!, 16777619)
  const random = () => {
    hash ^= hash << 13
    hash ^= hash >>> 17
    hash ^= hash << 5
    return (hash >>> 0) / 2 ** 32
  }
  // the first numbers of similar titles are alike
  for (let i = 0; i < 5; i++)
    random()
  return random
}

const leafShapes = [
  (size: number) => `M0 0C${size * 0.35} ${-size * 0.3} ${size * 0.3} ${-size * 0.8} 0 ${-size}C${-size * 0.3} ${-size * 0.8} ${-size * 0.35} ${-size * 0.3} 0 0Z`,
  (size: number) => `M0 0C${size * 0.18} ${-size * 0.4} ${size * 0.12} ${-size * 0.9} 0 ${-size * 1.15}C${-size * 0.12} ${-size * 0.9} ${-size * 0.18} ${-size * 0.4} 0 0Z`,
  (size: number) => `M0 0C${size * 0.5} ${-size * 0.2} ${size * 0.45} ${-size * 0.75} 0 ${-size * 0.82}C${-size * 0.45} ${-size * 0.75} ${-size * 0.5} ${-size * 0.2} 0 0Z`,
]

/** No two sprigs are the same; like the other motifs, each stands in a square of 100. */
function drawSprig(random: () => number) {
  const lean = 0.12
  const length = 78 + random() * 8
  const leaf = leafShapes[Math.floor(random() * leafShapes.length)]!
  const on = (part: number) => [50 + lean * length * part * part, 102 - length * part] as const
  const pairs = 5 + Math.floor(random() * 3)
  let leaves = ''
  for (let pair = 1; pair <= pairs; pair++) {
    const part = 0.22 + 0.74 * pair / pairs
    const size = (30 - 15 * part) * (0.9 + random() * 0.2)
    for (const side of [-1, 1])
      leaves += `<path transform="translate(${on(part).join(' ')}) rotate(${side * (52 - 22 * part) + lean * 30})" d="${leaf(size)}" fill-opacity="${0.34 + 0.3 * part}"/>`
  }
  return `<path d="M50 102Q${on(0.5)} ${on(1)}" stroke="currentColor" stroke-width="1.200" stroke-opacity=".75" fill="none"/>${leaves}`
}

/** These grow from the picture's lower edge. */
const grounded = new Set<Motif>(['sprig', 'mountain', 'peony'])

/** Beside a `label`, be it empty, the thing keeps to the lower right. Else it stands in the middle with its word, since the app shows some squares as circles, and some wide pictures as squares. */
export function drawCover(title: string, width: number, height: number, label?: string, { word, motif, papers } = subjectOf(title)): string {
  const random = randomFrom(title)
  const [paper, ink] = inks[papers[Math.floor(random() * papers.length)]!]
  const sheet = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" preserveAspectRatio="xMidYMid slice"><rect width="${width}" height="${height}" fill="${paper}"/>${content}</svg>`
  const draw = (middle: number, bottom: number, room: number, tall: number) => {
    // a sprig is slender, so it may be taller than the others
    const size = motif === 'sprig' ? Math.min(height, tall) : room
    const y = (grounded.has(motif) ? height : bottom) - size
    return `<g transform="translate(${middle - size / 2} ${y}) scale(${size / 100})" fill="${ink}" color="${ink}">${motif === 'sprig' ? drawSprig(random) : motifs[motif]}</g>`
  }

  if (label !== undefined) {
    const room = height > width ? width * 0.62 : Math.min(height * 0.68, width * 0.4)
    return sheet(draw(width * 0.95 - room / 2, height * 0.84, room, height > width ? width * 1.3 : room * 1.6))
  }

  // letters grow more slowly than pictures do
  const letter = Math.min(2.7 * Math.sqrt(Math.min(height, width)), height * 0.7 / word.length)
  const gap = letter * 0.4
  const room = Math.min(height * 0.7, (height === width ? 0.8 : 0.9) * Math.min(height, width) - letter - gap)
  const left = (width - letter - gap - room) / 2
  const beside = word
    ? `<g fill="#2a2420" fill-opacity=".85" font-size="${letter}" font-weight="600" text-anchor="middle" font-family="Songti SC, Noto Serif CJK SC, serif">${[...word].map((char, index) => `<text x="${left + letter / 2}" y="${height / 2 + letter * (1.14 * (index - (word.length - 1) / 2) + 0.36)}">${char}</text>`).join('')}</g>`
    : `<circle cx="${left + letter / 2}" cy="${height * 0.34}" r="${letter * 0.6}" fill="#fff" fill-opacity=".5"/>`
  return sheet(beside + draw(left + letter + gap + room / 2, (height + room) / 2, room, width))
}
