import type { ReadArticle } from './sheets'

/**
 * The place in an article at which words stand first; places are counted as in its sheets. Blanks don't count, because
 * whoever quotes several paragraphs puts some between them.
 */
export function findWords(article: ReadArticle, words: string): number | undefined {
  const wanted = words.replace(/\s+/g, '')
  if (!wanted)
    return
  let text = ''
  const places: number[] = []
  let place = 0
  article.readTo(Infinity)
  for (const leaf of article.leaves) {
    const content = leaf instanceof Text ? leaf.data : ' '
    for (let index = 0; index < content.length; index++, place++) {
      if (/\s/.test(content[index]!))
        continue
      text += content[index]
      places.push(place)
    }
  }
  return places[text.indexOf(wanted)]
}
