import type { DownloadTable } from './sqlite'
import type { DownFile, DownInfo } from './types'
import type { KeptFiles } from '@/platform/kept-files'
import type { Transfer, TransferFailure } from '@/platform/transfer'
import { MD5 } from 'crypto-es'

export type Need = Pick<DownInfo, 'url' | 'type' | 'videoAudioId'>
/** What is finished. An earlier version may have kept it under this name. */
export type Kept = Need & Pick<DownInfo, 'name' | 'isOld'>
/** Names a file. */
type Key = Pick<Need, 'url' | 'type'>

interface MediaWorld {
  table: DownloadTable
  files: KeptFiles
  /** Whether something else than a row needs the file. */
  isNeeded: (key: Key) => boolean
  /** Where the film can be fetched from just now. */
  findFilm: (videoAudioId: string) => Promise<string>
  fetchFile: (transfer: Transfer) => Promise<void>
  /** Nobody else, not even another tab, does anything with this name meanwhile. */
  alone: <Result>(name: string, run: () => Promise<Result>, signal?: AbortSignal) => Promise<Result>
  /** Does something alone with this name, or nothing if somebody is at it. */
  aloneNow: <Result>(name: string, run: () => Promise<Result>) => Promise<Result | undefined>
  createName: () => string
  /** What earlier versions have downloaded. */
  oldFiles?: {
    /** Brings it into a folder, and gives its path. */
    copy: (row: Kept, folder: string) => Promise<string>
    delete: (row: Kept) => Promise<void>
    /** Whether another audio has its file under the same name. */
    isShared: (row: Kept) => boolean
  }
}

const extensionOf = (url: string) => /\.(\w{2,4})$/.exec(url.split(/[?#]/)[0]!)?.[1]?.toLowerCase()

/** The files of downloads. Rows with the same address share one, whoever they belong to; no two addresses do. */
export function createMedia({ table, files, isNeeded, findFilm, fetchFile, alone, aloneNow, createName, oldFiles }: MediaWorld) {
  const nameOf = ({ url, type }: Key) => `download ${type} ${url}`
  const folderOf = ({ path }: DownFile) => path.slice(0, path.lastIndexOf('/'))

  async function findWhole(need: Need) {
    const file = await table.selectFile(need)
    return file?.isWhole && await files.sizeOf(file.path) ? file : undefined
  }

  async function fetch(need: Need, progress: (fraction: number) => void, signal: AbortSignal) {
    if (await findWhole(need))
      return
    const { url, type } = need
    const source = type ? await findFilm(need.videoAudioId) : url
    signal.throwIfAborted()
    const wanted = extensionOf(source) ?? (type ? 'mp4' : 'mp3')
    const begun = await table.selectFile(need)
    // the service may offer the film in another form than before
    const isKnown = begun && extensionOf(begun.path) === wanted
    if (begun && !isKnown)
      await files.remove(folderOf(begun))
    const file: DownFile = isKnown ? begun : { url, type, path: `${createName()}/${type ? 'film' : 'sound'}.${wanted}`, version: '', isWhole: 0 }
    await fetchFile({
      url: source,
      path: file.path,
      version: file.version,
      signal,
      progress: (received, total) => total && progress(received / total),
      begun: version => table.saveFile(Object.assign(file, { version })),
    }).catch((error) => {
      // a film's address holds for a while, and the next try gets a new one
      throw type && (error as TransferFailure).reason === 'expired' ? new Error('address has run out') : error
    })
    await table.saveFile({ ...file, isWhole: 1 })
  }

  /** Into the same folder at every try: what the app's end or a full disk has left of a copy takes no room for good. */
  async function copyOld(row: Kept) {
    const folder = `old-${MD5(nameOf(row))}`
    await files.remove(folder)
    return oldFiles!.copy(row, folder).catch(() => files.remove(folder))
  }

  async function removeOld(row: Kept) {
    const isShared = row.type === 0 && (oldFiles!.isShared(row) || await table.isNameShared(row))
    if (!isShared)
      await oldFiles!.delete(row).catch(error => console.warn('an old file takes room', error))
  }

  async function takeOld(row: Kept) {
    const { url, type } = row
    const begun = await table.selectFile(row)
    // the app may have ended between the copy and the deletion
    const isCopied = begun && !begun.isWhole && !begun.version
    const path = isCopied ? begun.path : await copyOld(row)
    if (!path || !await files.sizeOf(path))
      return
    await table.saveFile({ url, type, path, version: '', isWhole: 0 })
    await removeOld(row)
    await table.saveFile({ url, type, path, version: '', isWhole: 1 })
    return findWhole(row)
  }

  const remove = (key: Key | Kept) => alone(nameOf(key), async () => {
    const file = await table.selectFile(key)
    if (isNeeded(key) || await table.isFileNeeded(key))
      return
    if (file) {
      await files.remove(folderOf(file))
      await table.deleteFile(key)
    }
    else if (oldFiles && 'name' in key) {
      // there may have been no room for a copy
      await removeOld(key)
    }
  })

  return {
    fetch: (need: Need, progress: (fraction: number) => void, signal: AbortSignal) =>
      alone(nameOf(need), () => fetch(need, progress, signal), signal),

    /** Does not wait for what is on its way. */
    isWhole: async (need: Need) => Boolean(await aloneNow(nameOf(need), () => findWhole(need))),

    /** Deletes the file, unless somebody's row needs it. */
    remove,

    /** Deletes what was left when the app was closed before its files were gone. */
    async removeLeft() {
      for (const file of await table.selectLeftFiles())
        await remove(file)
    },

    findWhole,

    /** All files that are whole. */
    list: () => table.selectFiles(),

    /** The file of a finished row, which an earlier version may have downloaded. */
    findOwn: (row: Kept) => alone(nameOf(row), async () => {
      const file = await findWhole(row)
      // one after the other, for there may be no room for copies of them all
      return file || !oldFiles ? file : alone('old files', () => takeOld(row))
    }),
  }
}

export type Media = ReturnType<typeof createMedia>
