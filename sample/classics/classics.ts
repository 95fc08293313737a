import { readClassic } from './classic.ts'

/** The books that can be read. Each is a folder of text files. */
export const classics = [
  readClassic('伤寒论', import.meta.glob<string>('./shanghan/*.txt', { eager: true, query: '?raw', import: 'default' })),
  readClassic('黄帝内经素问', import.meta.glob<string>('./suwen/*.txt', { eager: true, query: '?raw', import: 'default' })),
]
