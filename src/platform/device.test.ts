import { expect, it, vi } from 'vitest'

it('does without a browser that refuses to keep anything', async () => {
  vi.stubGlobal('sessionStorage', {
    getItem() {
      throw new DOMException('', 'SecurityError')
    },
  })
  expect((await import('./device')).os).toBe('android')
})
