import type { KeptFiles } from './kept-files'
import { TransferFailure } from './transfer'

interface SyncFile { getSize: () => number, write: (bytes: ArrayBuffer, at: { at: number }) => number, truncate: (size: number) => void, flush: () => void, close: () => void }

async function find(path: string, options?: { create: true }) {
  const names = path.split('/')
  const name = names.pop()!
  let folder = await navigator.storage.getDirectory()
  for (const name of names)
    folder = await folder.getDirectoryHandle(name, options)
  return { folder, name }
}

async function getFile(path: string) {
  const { folder, name } = await find(path)
  return (await folder.getFileHandle(name)).getFile()
}

/** Only workers may write like this, without copying all of the file first. */
async function open(path: string): Promise<SyncFile> {
  const { folder, name } = await find(path, { create: true })
  return (await folder.getFileHandle(name, { create: true }) as any).createSyncAccessHandle()
}

function write(file: SyncFile, size: number, bytes: ArrayBuffer) {
  if (file.getSize() !== size)
    throw new Error('somebody else has changed the file')
  try {
    // in a private window, Chromium gives a huge number when there is no room
    if (file.write(bytes, { at: size }) !== bytes.byteLength)
      throw new DOMException('', 'QuotaExceededError')
    file.flush()
  }
  catch (error) {
    // half a piece may stand there now
    file.truncate(size)
    throw error
  }
}

function orNothing<Value>(value: Value) {
  return (error: unknown) => {
    if ((error as Error).name === 'NotFoundError')
      return value
    throw error
  }
}

export const files: KeptFiles = {
  sizeOf: path => getFile(path).then(({ size }) => size, orNothing(0)),
  async append(path, size, bytes) {
    try {
      const file = await open(path)
      try {
        write(file, size, bytes)
      }
      finally {
        file.close()
      }
    }
    catch (error) {
      throw (error as Error).name === 'QuotaExceededError' ? new TransferFailure('full') : error
    }
  },
  readText: async path => (await getFile(path)).text(),
  remove: path => find(path).then(({ folder, name }) => folder.removeEntry(name, { recursive: true })).catch(orNothing(undefined)),
  addressOf: async path => URL.createObjectURL(await getFile(path)),
}
