import { beforeEach, expect, it, vi } from 'vitest'
import { Filesystem } from './cache'
import { files } from './kept-files-phone'

const kept = vi.hoisted(() => new Map<string, string>())
const phone = vi.hoisted(() => ({ isIos: false }))
vi.mock('./device', () => phone)
const missing = () => Object.assign(new Error('not there'), { code: phone.isIos ? 'OS-PLUG-FILE-0013' : 'OS-PLUG-FILE-0008' })

vi.mock('./cache', () => ({ Filesystem: {
  stat: vi.fn(async ({ path }) => {
    if (!kept.has(path))
      throw missing()
    return { size: kept.get(path)!.length }
  }),
  writeFile: vi.fn(async ({ path, data }) => void kept.set(path, atob(data))),
  appendFile: vi.fn(async ({ path, data }) => void kept.set(path, kept.get(path) + atob(data))),
} }))

beforeEach(() => {
  kept.clear()
  vi.stubGlobal('FileReader', class {
    result = ''
    onload = () => {}
    async readAsDataURL(blob: Blob) {
      this.result = `data:;base64,${btoa(await blob.text())}`
      this.onload()
    }
  })
})

const append = (size: number, text: string) => files.append('a/b.mp3', size, new TextEncoder().encode(text).buffer as ArrayBuffer)

it.each([false, true])('pieces follow one another, and none stands where another belongs (iPhone: %s)', async (isIos) => {
  phone.isIos = isIos
  expect(await files.sizeOf('a/b.mp3')).toBe(0)
  await append(0, 'abc')
  await append(3, 'def')
  await expect(append(3, 'xyz')).rejects.toThrow()
  expect([...kept]).toEqual([['downloads/a/b.mp3', 'abcdef']])
})

it('a phone that does not answer is not taken for an empty file, and a full one says so', async () => {
  vi.mocked(Filesystem.stat).mockRejectedValueOnce(new Error('busy'))
  await expect(files.sizeOf('a/b.mp3')).rejects.toThrow('busy')
  vi.mocked(Filesystem.writeFile).mockRejectedValueOnce(new Error('write failed: ENOSPC (No space left on device)'))
  await expect(append(0, 'abc')).rejects.toMatchObject({ reason: 'full' })
})
