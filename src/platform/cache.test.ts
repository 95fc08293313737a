import { expect, it, vi } from 'vitest'
import { clearCache, getCacheSize } from './cache'

const { Filesystem } = vi.hoisted(() => {
  const file = (name: string, size: number) => ({ name, size, type: 'file' })
  const folder = (name: string) => ({ name, size: 4096, type: 'directory' })
  const folders: Record<string, object[]> = {
    '': [folder('WebView'), file('photo.jpg', 100)],
    '/WebView': [folder('HTTP Cache'), file('index', 20)],
    '/WebView/HTTP Cache': [file('a', 3), file('b', 4)],
  }
  return { Filesystem: { readdir: async ({ path }: { path: string }) => ({ files: folders[path] }), rmdir: vi.fn(), deleteFile: vi.fn() } }
})
vi.mock('@capacitor/core', () => ({ registerPlugin: () => Filesystem }))
vi.mock('./device', () => ({ isPhoneApp: true }))

it('measures and empties the cache folder of a phone', async () => {
  expect(await getCacheSize()).toBe(127)
  await clearCache('')
  expect(Filesystem.rmdir.mock.calls).toEqual([[{ directory: 'CACHE', path: 'WebView', recursive: true }]])
  expect(Filesystem.deleteFile.mock.calls).toEqual([[{ directory: 'CACHE', path: 'photo.jpg' }]])
})
