import { readClassic } from './classic.ts'

/** The books that can be read. Each is a folder of text files. */
export const classics = [
  readClassic(
    '伤寒论',
    import.meta.glob<string>('./shanghan/*.txt', { eager: true, query: '?raw', import: 'default' }),
    '编者按：方里的分量是汉代的，一两大约合今天的14到16克，一剂多半分三次喝。附子、半夏等药有毒，不要照着抓药。',
  ),
  readClassic('黄帝内经素问', import.meta.glob<string>('./suwen/*.txt', { eager: true, query: '?raw', import: 'default' })),
]
