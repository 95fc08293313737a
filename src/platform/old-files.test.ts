import { beforeEach, expect, it, vi } from 'vitest'
import { copyOldFile, deleteOldFile } from './old-files'

const disk = vi.hoisted(() => new Map<string, string>())
const missing = () => Object.assign(new Error('not there'), { code: 'OS-PLUG-FILE-0008' })
vi.mock('./cache', () => ({ Filesystem: {
  mkdir: async () => {},
  readFile: async ({ path }: { path: string }) => {
    if (!disk.has(path))
      throw missing()
    return { data: disk.get(path) }
  },
  writeFile: async ({ path, data }: { path: string, data: string }) => void disk.set(path, data),
  copy: async ({ from, to }: { from: string, to: string }) => void disk.set(to, disk.get(from)!),
  // an iPhone deletes a folder with all it holds
  deleteFile: async ({ path }: { path: string }) => {
    const found = [...disk.keys()].filter(file => file === path || file.startsWith(path))
    if (!found.length)
      throw missing()
    found.forEach(file => disk.delete(file))
  },
} }))

const film = { type: 1, name: '', url: 'film-7', isOld: 0 }

beforeEach(() => {
  disk.clear()
  disk.set('MCDownloadCache/a.mp3', 'a')
  disk.set('film-7_1.m3u8', '#EXTM3U\nfilm/%E4%B8%80.ts\nfilm/2.ts\n#EXT-X-ENDLIST')
  disk.set('film/一.ts', 'one')
  disk.set('film/2.ts', 'two')
})

it('a film\'s pieces are copied and deleted, also where an earlier try has deleted some', async () => {
  expect(await copyOldFile(film, 'new')).toBe('new/film.m3u8')
  disk.delete('film/一.ts')
  await deleteOldFile(film)
  await deleteOldFile(film)
  expect([...disk.keys()]).toEqual(['MCDownloadCache/a.mp3', 'downloads/new/0.ts', 'downloads/new/1.ts', 'downloads/new/film.m3u8'])
})

it('a lesson whose file has no name takes nobody else\'s along', async () => {
  const nameless = { type: 0, name: '/', url: 'https://a/b.mp3', isOld: 0 }
  await expect(copyOldFile(nameless, 'new')).rejects.toThrow()
  await expect(deleteOldFile(nameless)).rejects.toThrow()
  expect(disk.get('MCDownloadCache/a.mp3')).toBe('a')
})
