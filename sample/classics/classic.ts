import { picture } from '../server.ts'

/** A book as it can be read in the app. */
interface Classic {
  /** The book's name, as in the library. */
  bookName: string
  chapters: ClassicChapter[]
}

export interface ClassicChapter {
  title: string
  /** Empty where a text is lost. */
  articles: ClassicArticle[]
}

interface ClassicArticle {
  title: string
  /** The section that it belongs to, where a chapter has several. */
  section?: string
  /** HTML, as books are kept. */
  content: string
}

function toHtml(line: string) {
  const drawing = line.match(/^!\[(.+)\]$/)?.[1]
  if (drawing)
    return `<p><img src="${picture(drawing, 664, 664)}" alt="${drawing}"></p>`
  const text = line.slice(2)
  // each line has seven characters, or twice four
  if (line.startsWith('| '))
    return `<pre>${text.replace(/(?<=[^，。]{7}，|。)(?!$)/g, '\n')}</pre>`
  // no paragraph, so that a search within the book finds its own words only
  if (line.startsWith('> '))
    return `<blockquote>${text}</blockquote>`
  return line.replace(/^\*\*(.+)\*\*$|^.+$/, (text, heading) => heading ? `<h4>${heading}</h4>` : `<p>${text}</p>`)
}

/**
 * Reads the text files of a book, in the order of their names. `#` begins a chapter, `##` a section and `###` an article;
 * a chapter without the latter is one article. `**` stands around a heading within it, such as the name of a formula,
 * `![title]` for a drawing, `|` before a verse and `>` before what the editors say at that place.
 * What they say of all formulas ends each article that has one, for a search leads straight to it.
 */
export function readClassic(bookName: string, files: Record<string, string>, ofFormulas = ''): Classic {
  const chapters: ClassicChapter[] = []
  let section: string | undefined
  let article: ClassicArticle | undefined
  for (const line of Object.values(files).join('\n').split('\n').filter(Boolean)) {
    const [, marks, title = ''] = line.match(/^(#+) (.+)/) ?? []
    if (marks === '#') {
      chapters.push({ title, articles: [] })
      section = article = undefined
    }
    else if (marks === '##') {
      section = title
      article = undefined
    }
    else {
      const { title: chapterTitle, articles } = chapters.at(-1)!
      if (marks || !article)
        articles.push(article = { title: title || chapterTitle, section, content: '' })
      if (!marks)
        article.content += toHtml(line)
    }
  }
  for (const article of chapters.flatMap(({ articles }) => articles).filter(({ content }) => ofFormulas && content.includes('<h4>')))
    article.content += toHtml(`> ${ofFormulas}`)
  return { bookName, chapters }
}
