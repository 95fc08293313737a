import type { Kept } from './media'
import type { DownloadTable } from './sqlite'
import type { DownFile } from './types'
import type { KeptFiles } from '@/platform/kept-files'
import { beforeEach, expect, it, vi } from 'vitest'
import { createMedia } from './media'

const row: Kept = { url: 'https://a/1.mp3', type: 0, videoAudioId: '1', name: 'lesson.mp3', isOld: 0 }
let kept: DownFile | undefined
let old: string[]

/** What stands on the phone now. */
let disk: Set<string>

/** A phone on which an earlier version has left `lesson.mp3`. */
function createPhone({ isShared = false, hasRoom = true, isEnding = false } = {}) {
  const run = <Result>(_: string, run: () => Promise<Result>) => run()
  return createMedia({
    table: {
      selectFile: async () => kept,
      saveFile: async (file: DownFile) => void (kept = file),
      isNameShared: async () => isShared,
      isFileNeeded: async () => false,
    } as Partial<DownloadTable> as DownloadTable,
    files: {
      sizeOf: async path => disk.has(path) ? 5 : 0,
      remove: async path => disk.forEach(file => file.startsWith(path) && disk.delete(file)),
    } as Partial<KeptFiles> as KeptFiles,
    isNeeded: () => false,
    findFilm: async () => '',
    fetchFile: async () => {},
    alone: run,
    aloneNow: run,
    createName: () => 'new',
    oldFiles: {
      async copy({ name }, folder) {
        if (!old.includes(name))
          throw new Error('no such file')
        disk.add(`${folder}/sound.mp3`)
        if (!hasRoom)
          throw new Error('no space left')
        return `${folder}/sound.mp3`
      },
      delete: ({ name }) => isEnding ? new Promise(() => {}) : Promise.resolve(void (old = old.filter(file => file !== name))),
      isShared: () => false,
    },
  })
}

beforeEach(() => {
  kept = undefined
  old = ['lesson.mp3']
  disk = new Set()
})

it.each([
  ['takes its room once', {}, 1, []],
  ['stays where another lesson has the same one', { isShared: true }, 1, ['lesson.mp3']],
  ['stays where there is no room for a copy, which leaves nothing', { hasRoom: false }, 0, ['lesson.mp3']],
])('what an earlier version has downloaded %s', async (_, world, copies, left) => {
  const found = await createPhone(world).findOwn(row)
  expect([...disk]).toEqual(found ? [found.path] : [])
  expect(disk.size).toBe(copies)
  expect(old).toEqual(left)
})

it('an old file whose deletion the app\'s end cuts short is deleted at the next start, and copied only once', async () => {
  createPhone({ isEnding: true }).findOwn(row)
  await vi.waitFor(() => expect(kept).toBeDefined())
  const found = await createPhone({ hasRoom: false }).findOwn(row)
  expect([...disk]).toEqual([found?.path])
  expect(old).toEqual([])
})

it('deleting a lesson for whose copy there was no room makes room', async () => {
  await createPhone({ hasRoom: false }).findOwn(row)
  await createPhone({ hasRoom: false }).remove(row)
  expect(old).toEqual([])
})
