/** Opens an address outside the app: the system's browser, or the store for a store page. Only the web is open to it. */
export function openUrl(url: string) {
  if (/^https?:\/\//i.test(url))
    window.open(url, '_blank', 'noopener')
  else
    console.warn('not a web address:', url.split(':')[0])
}
