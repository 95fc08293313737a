import { readClassic } from './classic.ts'

/** The books that can be read. Each is a folder of text files. */
export const classics = [
  readClassic(
    '伤寒论',
    import.meta.glob<string>('./shanghan/*.txt', { eager: true, query: '?raw', import: 'default' }),
    '编者按：方里的分量是汉代的，一两大约合今天的14到16克，一剂多半分三次喝。附子、半夏等药有毒，不要照着抓药。',
  ),
  readClassic('黄帝内经素问', import.meta.glob<string>('./suwen/*.txt', { eager: true, query: '?raw', import: 'default' })),
  readClassic(
    '汤头歌诀',
    import.meta.glob<string>('./tangtou/*.txt', { eager: true, query: '?raw', import: 'default' }),
    '编者按：歌里没有用量，也没有禁忌，不能照着抓药。附子、细辛、半夏、南星等有毒，怀孕的人更要当心。',
  ),
  readClassic('濒湖脉学', import.meta.glob<string>('./binhu/*.txt', { eager: true, query: '?raw', import: 'default' })),
  readClassic('难经', import.meta.glob<string>('./nanjing/*.txt', { eager: true, query: '?raw', import: 'default' })),
]
