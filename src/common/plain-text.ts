/** A text that comes as HTML, as its words and lines alone. What only looks like a tag ("<90") stays. */
export function plainText(html: string | null | undefined): string {
  // a document of its own: nothing in it loads or runs
  const { body } = new DOMParser().parseFromString(html ?? '', 'text/html')
  body.querySelectorAll('br, p, div, li, h1, h2, h3, h4, h5, h6, tr').forEach(element => element.after('\n'))
  body.querySelectorAll('td, th').forEach(element => element.after(' '))
  body.querySelectorAll('script, style').forEach(element => element.remove())
  return body.textContent.replaceAll('\u00A0', ' ').replace(/\s*\n\s*/g, '\n').trim()
}

/** The same for a few lines, in which no gap follows the end of a sentence. */
export const flowingText = (html: string | null | undefined) => plainText(html).replace(/([，。！？；：…”])\n/g, '$1')

/** What fits into the two lines under a title. No more of the text is in the page: the rest may be locked. */
export const firstWords = (html: string | null | undefined) => flowingText(html).slice(0, 100)
