import type { ReadArticle } from './sheets'

/** Blanks of any kind and length count as one. */
const evenOut = (text: string) => text.replace(/\s+/g, ' ')

/** The place in an article at which words stand first; places are counted as in its sheets. */
export function findWords(article: ReadArticle, words: string): number | undefined {
  const wanted = evenOut(words).trim()
  if (!wanted)
    return
  let text = ''
  const places: number[] = []
  let place = 0
  article.readTo(Infinity)
  for (const leaf of article.leaves) {
    const content = leaf instanceof Text ? leaf.data : ' '
    for (let index = 0; index < content.length; index++, place++) {
      const isBlank = /\s/.test(content[index]!)
      if (isBlank && text.endsWith(' '))
        continue
      text += isBlank ? ' ' : content[index]
      places.push(place)
    }
  }
  return places[text.indexOf(wanted)]
}
