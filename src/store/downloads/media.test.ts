import type { Kept } from './media'
import type { DownloadTable } from './sqlite'
import type { DownFile } from './types'
import type { KeptFiles } from '@/platform/kept-files'
import { beforeEach, expect, it } from 'vitest'
import { createMedia } from './media'

const row: Kept = { url: 'https://a/1.mp3', type: 0, videoAudioId: '1', name: 'lesson.mp3', isOld: 0 }
let kept: DownFile | undefined
let old: string[]

/** A phone on which an earlier version has left `lesson.mp3`. */
function findOwn(row: Kept, { isShared = false, canCopy = true } = {}) {
  const run = <Result>(_: string, run: () => Promise<Result>) => run()
  return createMedia({
    table: {
      selectFile: async () => kept,
      saveFile: async (file: DownFile) => void (kept = file),
      isNameShared: async () => isShared,
    } as Partial<DownloadTable> as DownloadTable,
    files: { sizeOf: async () => 5 } as Partial<KeptFiles> as KeptFiles,
    isNeeded: () => false,
    findFilm: async () => '',
    fetchFile: async () => {},
    alone: run,
    aloneNow: run,
    createName: () => 'new',
    oldFiles: {
      async copy({ name }, folder) {
        if (!canCopy || !old.includes(name))
          throw new Error('no such file')
        return `${folder}/sound.mp3`
      },
      delete: async ({ name }) => void (old = old.filter(file => file !== name)),
      isShared: () => false,
    },
  }).findOwn(row)
}

beforeEach(() => {
  kept = undefined
  old = ['lesson.mp3']
})

it.each([
  ['takes its room once', {}, 'new/sound.mp3', []],
  ['stays where another lesson has the same one', { isShared: true }, 'new/sound.mp3', ['lesson.mp3']],
  ['stays where no copy was made', { canCopy: false }, undefined, ['lesson.mp3']],
])('what an earlier version has downloaded %s', async (_, world, path, left) => {
  expect((await findOwn(row, world))?.path).toBe(path)
  expect(old).toEqual(left)
})
