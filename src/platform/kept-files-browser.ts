import type { KeptFiles } from './kept-files'
import type { FileWork, FileWorkResult } from './kept-files-worker'
import { FullDisk } from './kept-files'
import Writer from './kept-files-worker?worker'

// Only a worker can write into a file without copying all of it first.

let writer: Worker | undefined
let lastWork = 0
const waiting = new Map<number, (result: FileWorkResult) => void>()

function work(path: string, size: number, bytes: ArrayBuffer) {
  if (!writer) {
    writer = new Writer()
    // otherwise the browser may delete the files when space runs low
    navigator.storage.persist()
    writer.onmessage = ({ data }: MessageEvent<FileWorkResult>) => {
      waiting.get(data.id)?.(data)
      waiting.delete(data.id)
    }
    // its code may not have come; the next piece asks for it again
    writer.onerror = ({ message }) => {
      writer = undefined
      waiting.forEach((settle, id) => settle({ id, error: { name: 'Error', message } }))
      waiting.clear()
    }
  }
  const id = ++lastWork
  return new Promise<FileWorkResult>((resolve) => {
    waiting.set(id, resolve)
    writer!.postMessage({ id, path, size, bytes } satisfies FileWork, [bytes])
  })
}

async function find(path: string) {
  const names = path.split('/')
  const name = names.pop()!
  let folder = await navigator.storage.getDirectory()
  for (const name of names)
    folder = await folder.getDirectoryHandle(name)
  return { folder, name }
}

async function getFile(path: string) {
  const { folder, name } = await find(path)
  return (await folder.getFileHandle(name)).getFile()
}

const isMissing = (error: unknown) => (error as Error).name === 'NotFoundError'

function orNothing<Value>(value: Value) {
  return (error: unknown) => {
    if (isMissing(error))
      return value
    throw error
  }
}

export const files: KeptFiles = {
  sizeOf: path => getFile(path).then(({ size }) => size, orNothing(0)),
  async append(path, size, bytes) {
    const { error } = await work(path, size, bytes)
    if (error)
      throw error.name === 'QuotaExceededError' ? new FullDisk(error.message) : new Error(error.message)
  },
  readText: async path => (await getFile(path)).text(),
  remove: path => find(path).then(({ folder, name }) => folder.removeEntry(name, { recursive: true })).catch(orNothing(undefined)),
  addressOf: async path => URL.createObjectURL(await getFile(path)),
}
