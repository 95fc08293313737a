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
  const open = vi.fn()
  vi.stubGlobal('window', { open })
  openUrl(url)
  expect(open).toHaveBeenCalledTimes(isOpen ? 1 : 0)
  expect(shownToast.value).toBe(isOpen ? '' : '这个网址打不开')
})
