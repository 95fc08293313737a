import DOMPurify from 'dompurify'

const tags = 'p div section span br hr h1 h2 h3 h4 h5 h6 strong b em i u s del sub sup small mark font a img figure figcaption ul ol li dl dt dd blockquote pre code table caption colgroup col thead tbody tfoot tr th td ruby rt rp video audio source'
const attributes = 'id href src alt width height colspan rowspan start align color style controls poster'

/** The inline styles that are allowed. Font, size and position are set by the app. */
const styles = ['color', 'background-color', 'font-weight', 'font-style', 'text-align', 'text-decoration-line', 'text-indent']

const options = { ALLOWED_TAGS: tags.split(' '), ALLOWED_ATTR: attributes.split(' '), ALLOW_DATA_ATTR: false, ALLOW_ARIA_ATTR: false }

DOMPurify.addHook('afterSanitizeAttributes', (node) => {
  const element = node as HTMLElement
  const kept = styles.map(name => [name, element.style.getPropertyValue(name)] as const)
  element.removeAttribute('style')
  for (const [name, value] of kept)
    value && element.style.setProperty(name, value)
  // ids are kept only for links that name their target by one; elsewhere they could clash with the page's own
  if (element.tagName !== 'A')
    element.removeAttribute('id')
})

/** Removes scripts and everything else that a text does not need from HTML that comes from outside. */
export function cleanHtml(html: string): string {
  return DOMPurify.sanitize(html, options)
}
