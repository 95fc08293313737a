/*
 * Tests the parser on a tiny invented book, then the real texts for completeness: clause numbers,
 * herb counts, warnings, lost characters and verse metre. The last test goes through the library
 * search instead.
 */
import { expect, it } from 'vitest'
import { passagesOf } from '../library.ts'
import { readClassic } from './classic.ts'
import { classics } from './classics.ts'

function textOf(bookName: string) {
  return classics.find(classic => classic.bookName === bookName)!.chapters.flatMap(({ articles }) => articles).map(({ content }) => content).join('')
}

it('reads chapters, sections and articles, and keeps a chapter whose text is lost', () => {
  // Sections outlive the end of a file: 下 opens the third file, yet its article still lands in
  // chapter 乙 from the second.
  const { chapters } = readClassic('书', { 1: '# 甲\n一\n**某方**', 2: '# 乙\n## 上\n### 子\n> 二\n### 丑\n三', 3: '## 下\n### 寅\n四\n# 丙（亡）\n' })
  expect(chapters).toEqual([
    { title: '甲', articles: [{ title: '甲', content: '<p>一</p><h4>某方</h4>' }] },
    { title: '乙', articles: [{ title: '子', section: '上', content: '<blockquote>二</blockquote>' }, { title: '丑', section: '上', content: '<p>三</p>' }, { title: '寅', section: '下', content: '<p>四</p>' }] },
    { title: '丙（亡）', articles: [] },
  ])
})

it('has every clause of the 伤寒论, and every herb that its formulas count', () => {
  const text = textOf('伤寒论')
  // The list must equal 1 to 398 in order, so a missing, repeated or swapped clause fails.
  expect([...text.matchAll(/<p>(\d+)\u3000/g)].map(([, number]) => Number(number))).toEqual(Array.from({ length: 398 }, (_, index) => index + 1))

  const digits = [...'零一二三四五六七八九']
  const formulas = [...text.matchAll(/<h4>(.+?)<\/h4><p>(.+?)<\/p><p>上(十?)(.?)味/g)]
  // A heading not followed by a herb paragraph and then a count escapes the pattern, and this
  // comparison of totals reveals it.
  expect(formulas).toHaveLength(text.split('<h4>').length - 1)
  // 上十二味 gives 10 + 2 = 12, while 上十味 has no digit, so 零 adds 0. Bracketed notes go first, as a
  // separator inside them would add a false herb.
  for (const [, name, herbs, ten, digit] of formulas)
    expect(herbs!.replace(/（.+?）/g, '').split(/[\u3000、]/), name).toHaveLength((ten ? 10 : 0) + digits.indexOf(digit || '零'))
})

it('warns below every article with formulas', () => {
  const articles = classics.find(({ bookName }) => bookName === '伤寒论')!.chapters.flatMap(({ articles }) => articles)
  const isWarned = ({ content }: { content: string }) => /汉代.*有毒.*<\/blockquote>$/.test(content)
  // Catches both mistakes: formulas without a warning, and a warning without formulas.
  expect(articles.filter(article => isWarned(article) !== article.content.includes('<h4>'))).toEqual([])
})

it('has lost no character', () => {
  // where one was lost, a blank or a sign that no edition has stands in its place
  for (const { bookName } of classics)
    expect(textOf(bookName).replace(/<[^>]+>/g, '').match(/[ □■?\uFFFD\uE000-\uF8FF]|[，、：；]{2}|[，、：；]。/g), bookName).toBeNull()
})

it('has verses whose lines are whole', () => {
  const lines = classics.flatMap(({ bookName }) => [...textOf(bookName).matchAll(/<pre>(.+?)<\/pre>/gs)]).flatMap(([, verse]) => verse!.split('\n'))
  // Without this, a pattern that found no verses would let the next check pass on an empty list.
  expect(lines.length).toBeGreaterThan(1000)
  expect(lines.filter(line => !/^(?:[^，。]{7}[，。]|[^，。]{4}，[^，。]{4}。)$/.test(line))).toEqual([])
})

it('finds a verse, not only the name above it', () => {
  expect(passagesOf(3, '小青龙汤')).toMatchObject([{ articleName: '发表之剂', content: expect.stringMatching(/^<pre>小青龙汤治水气，喘咳/) }])
})
