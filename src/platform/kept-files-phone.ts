import type { Directory } from '@capacitor/filesystem'
import type { KeptFiles } from './kept-files'
import { Capacitor } from '@capacitor/core'
import { toDataUrl } from './base64'
import { Filesystem } from './cache'
import { isIos } from './device'
import { TransferFailure } from './transfer'

const directory = 'LIBRARY_NO_CLOUD' as Directory
export const phonePlace = (path: string) => ({ directory, path: `downloads/${path}` })

/** Android says that there is no such file. An iPhone may only say that something has failed, which there means the same. */
export const isMissing = (error: unknown) => (isIos ? /00(?:08|13)$/ : /0008$/).test((error as { code?: string }).code ?? '')

/** Undefined when there is no such file. Any other trouble is one, lest a file is taken for an empty one. */
async function find(path: string) {
  try {
    return await Filesystem.stat(phonePlace(path))
  }
  catch (error) {
    if (!isMissing(error))
      throw error
  }
}

const sizeOf = async (path: string) => (await find(path))?.size ?? 0

export const files: KeptFiles = {
  sizeOf,
  async append(path, size, bytes) {
    const data = (await toDataUrl(new Blob([bytes]))).split(',')[1] ?? ''
    if (await sizeOf(path) !== size)
      throw new Error('somebody else has changed the file')
    try {
      if (size)
        await Filesystem.appendFile({ ...phonePlace(path), data })
      else
        await Filesystem.writeFile({ ...phonePlace(path), data, recursive: true })
    }
    catch (error) {
      throw /space|空间/i.test((error as Error).message) ? new TransferFailure('full') : error
    }
  },
  readText: async path => String((await Filesystem.readFile({ ...phonePlace(path), encoding: 'utf8' as any })).data),
  async remove(path) {
    const found = await find(path)
    if (found?.type === 'directory')
      await Filesystem.rmdir({ ...phonePlace(path), recursive: true })
    else if (found)
      await Filesystem.deleteFile(phonePlace(path))
  },
  async addressOf(path) {
    await Filesystem.stat(phonePlace(path))
    return Capacitor.convertFileSrc((await Filesystem.getUri(phonePlace(path))).uri)
  },
}
