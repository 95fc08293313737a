import type { ShareCard } from './sharing'
import { expect, it, vi } from 'vitest'
import { shownToast } from './dialogs'
import { findShareApps, share } from './sharing'

// simulates a phone; each test sets the answer of its share service
const { nativePromise } = vi.hoisted(() => {
  const plugin = { name: 'Sharing', methods: [{ name: 'share', rtype: 'promise' }] }
  const nativePromise = vi.fn()
  Object.assign(globalThis, { androidBridge: {}, Capacitor: { PluginHeaders: [plugin], nativePromise } })
  return { nativePromise }
})

const card: ShareCard = { provider: 'qq', scene: 'WXSceneSession', form: 1, link: 'https://example.com/', title: '桂枝汤', summary: '', picture: '' }

it('offers QQ where the phone has a module for it, and hands it the card', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  nativePromise.mockResolvedValueOnce({})
  await expect(share(card)).resolves.toBe(true)
  expect(nativePromise.mock.calls).toEqual([['Sharing', 'share', card]])

  nativePromise.mockRejectedValueOnce(new Error('cancelled'))
  await expect(share(card)).resolves.toBe(false)
  expect(shownToast.value).toBe('')

  // and nothing else, while no settings name the app to WeChat
  expect(await findShareApps()).toEqual(['qq'])
})
