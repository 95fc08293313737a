import type { ShareCard } from './sharing'
import { expect, it, vi } from 'vitest'
import { shownToast } from './dialogs'
import { share } from './sharing'

// simulates a phone; each test sets the answer of its share service
const { plugin, nativePromise } = vi.hoisted(() => {
  const plugin = { name: 'Sharing', methods: [{ name: 'share', rtype: 'promise' }] }
  const nativePromise = vi.fn()
  Object.assign(globalThis, { androidBridge: {}, Capacitor: { PluginHeaders: [plugin], nativePromise } })
  return { plugin, nativePromise }
})

const card: ShareCard = { provider: 'qq', scene: 'WXSceneSession', form: 1, link: 'https://example.com/', title: '桂枝汤', summary: '', picture: '' }

it('hands the card to the phone, and tells when it has no share service', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  nativePromise.mockResolvedValueOnce({})
  await expect(share(card)).resolves.toBe(true)
  expect(nativePromise.mock.calls).toEqual([['Sharing', 'share', card]])

  nativePromise.mockRejectedValueOnce(new Error('cancelled'))
  await expect(share(card)).resolves.toBe(false)
  expect(shownToast.value).toBe('')

  plugin.methods.pop()
  await expect(share(card)).resolves.toBe(false)
  expect(shownToast.value).toBe('这个版本不支持分享')
})
