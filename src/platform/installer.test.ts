import { expect, it, vi } from 'vitest'
import { downloadPackage } from './installer'

const url = 'https://store.example.com/app.apk'
const { plugin, remove } = vi.hoisted(() => {
  const remove = vi.fn()
  return { remove, plugin: { addListener: vi.fn(async (_: string, _tell: (progress: object) => void) => ({ remove })), downloadFile: vi.fn(), open: vi.fn() } }
})
vi.mock('@capacitor/core', () => ({ registerPlugin: () => plugin }))
vi.mock('./device', () => ({ isPhoneApp: true }))
const openUrl = vi.hoisted(() => vi.fn())
vi.mock('./browser', () => ({ openUrl }))
vi.mock('./cache', () => ({ placeInCache: async (name: string) => `file:///cache/${name}` }))

it('has a phone download the package and open it, and leaves the last word to the learner', async () => {
  const onProgress = vi.fn()
  plugin.downloadFile.mockImplementationOnce(async () => {
    const tell = plugin.addListener.mock.lastCall![1]
    tell({ url: 'https://example.com/lesson.mp3', bytes: 1, contentLength: 2 })
    tell({ url, bytes: 5, contentLength: 9 })
  })
  const install = await downloadPackage(url, onProgress)
  expect(onProgress.mock.calls).toEqual([[5, 9]])
  expect(remove).toHaveBeenCalledOnce()
  expect(await install!()).toBe(false)
  expect(plugin.open).toHaveBeenCalledWith({ filePath: 'file:///cache/update.apk', contentType: 'application/vnd.android.package-archive' })
})

it('stops listening when the download fails', async () => {
  remove.mockClear()
  plugin.downloadFile.mockRejectedValueOnce(new Error('404'))
  await expect(downloadPackage(url, vi.fn())).rejects.toThrow('404')
  expect(remove).toHaveBeenCalledOnce()
})

it('leaves it to the browser where the learner refuses access to files', async () => {
  plugin.downloadFile.mockRejectedValueOnce(Object.assign(new Error('no leave'), { code: 'OS-PLUG-FLTR-0006' }))
  expect(await downloadPackage(url, vi.fn())).toBeUndefined()
  expect(openUrl).toHaveBeenCalledWith(url)
})
