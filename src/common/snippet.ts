// A long text that was found by a word begins with that word where it is listed.

/** The text after the first place where the keyword stands. */
function textAfter(text: string, keyword: string): string {
  const start = keyword ? text.indexOf(keyword) : -1
  return start < 0 ? '' : text.slice(start + keyword.length)
}

const joined = (text: string, keyword: string, rest: string) => rest ? keyword + rest : text

/** The keyword with what follows it, up to its next place. A text in which nothing follows stays whole. */
export function snippet(text: string, keyword: string): string {
  return joined(text, keyword, textAfter(text, keyword).split(keyword, 1)[0]!)
}

/** The keyword with everything that follows it. A text in which nothing follows stays whole. */
export function cutAtKeyword(text: string, keyword: string): string {
  return joined(text, keyword, textAfter(text, keyword))
}
