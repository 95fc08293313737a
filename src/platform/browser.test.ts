import { expect, it, vi } from 'vitest'
import { openUrl } from './browser'

it.each([
  ['https://example.com/a?b=c', true],
  ['HTTP://example.com', true],
  ['itms-apps://apps.example.com/app/id1', true],
  ['javascript:alert(1)//https://', false],
  ['intent://scan/#Intent;end', false],
  ['file:///data/data/app', false],
  ['/pages/my/my', false],
  ['', false],
])('%s may open: %s', (url, isOpen) => {
  const open = vi.fn()
  vi.stubGlobal('window', { open })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  openUrl(url)
  expect(open).toHaveBeenCalledTimes(isOpen ? 1 : 0)
})
