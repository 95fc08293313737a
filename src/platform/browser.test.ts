import { expect, it, vi } from 'vitest'
import { openUrl } from './browser'
import { shownToast } from './dialogs'

it.each([
  ['https://example.com/a?b=c', true],
  ['HTTP://example.com', true],
  ['itms-apps://apps.example.com/app/id1', true],
  ['javascript:alert(1)//https://', false],
  ['intent://scan/#Intent;end', false],
  ['file:///data/data/app', false],
  ['/pages/my/my', false],
  ['', false],
  [null, false],
])('%s may open: %s', (url, isOpen) => {
  shownToast.value = ''
  const open = vi.fn(() => ({}))
  vi.stubGlobal('window', { open })
  openUrl(url)
  expect(open).toHaveBeenCalledTimes(isOpen ? 1 : 0)
  expect(shownToast.value).toBe(isOpen ? '' : '这个网址打不开')
})

it('an address whose window the browser refuses opens in place of the app', () => {
  const assign = vi.fn()
  vi.stubGlobal('window', { open: () => null })
  vi.stubGlobal('location', { assign })
  openUrl('https://example.com')
  expect(assign).toHaveBeenCalledWith('https://example.com')
})
