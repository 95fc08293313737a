import type { PageAddress, PageQuery, QueryValue } from './pages'

// a title like "100%" is not a valid escape sequence: keep the text as it is
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  }
  catch {
    return text
  }
}

/** Half an emoji, as a text that was cut leaves it. No address can hold it. */
const halfSign = /\p{Surrogate}/gu

/** A page receives its query as texts; fields without a value are left out. */
export function toTexts(query: Record<string, QueryValue> = {}): Record<string, string> {
  return Object.fromEntries(Object.entries(query).flatMap(([key, value]) =>
    value === undefined || value === null ? [] : [[key, String(value).replace(halfSign, '')]]))
}

export function formatQuery(query?: Record<string, QueryValue>): string {
  const parts = Object.entries(toTexts(query)).map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(value)}`)
  return parts.length ? `?${parts.join('&')}` : ''
}

/** WeChat hangs this on the end of addresses that it opens. It is no part of their last value. */
const wechatMark = /#wechat_redirect$/

/**
 * Splits a link into path and query. Links may come from this app, a server, a shared page or a launch argument.
 * Those do not escape values, so a whole web address as a value keeps its "&", "#" and escapes.
 */
export function parseLink(link: string): { path: string, query: PageQuery } {
  const [head, tail] = splitOnce(link, '?')
  const query: Record<string, string> = {}
  let open: string | undefined
  for (const part of tail?.split('&') ?? []) {
    if (open) {
      query[open] += `&${part}`
      continue
    }
    const [key, value = ''] = splitOnce(part, '=')
    if (!key)
      continue
    const isPlainAddress = /^https?:\/\//.test(value)
    query[decode(key)] = isPlainAddress ? value : decode(value.replace(wechatMark, ''))
    if (isPlainAddress && value.includes('?'))
      open = decode(key)
  }
  return { path: head.replace(/^\/|#.*/g, ''), query }
}

function splitOnce(text: string, mark: string): [string, string?] {
  const at = text.indexOf(mark)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + 1)]
}

/** An address that came as text: from a link, a server or storage. Whether it names a page is seen when it is opened. */
export function readAddress(text: string) {
  return text as PageAddress
}
