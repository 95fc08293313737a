export interface FileWork { id: number, path: string, size: number, bytes: ArrayBuffer }
export interface FileWorkResult { id: number, error?: { name: string, message: string } }

interface SyncFile { getSize: () => number, write: (bytes: ArrayBuffer, at: { at: number }) => number, truncate: (size: number) => void, flush: () => void, close: () => void }

function write(file: SyncFile, size: number, bytes: ArrayBuffer) {
  try {
    if (file.write(bytes, { at: size }) < bytes.byteLength)
      throw new DOMException('', 'QuotaExceededError')
    file.flush()
  }
  catch (error) {
    // half a piece may stand there now
    file.truncate(size)
    throw error
  }
}

async function append({ path, size, bytes }: FileWork) {
  const names = path.split('/')
  const name = names.pop()!
  let folder = await navigator.storage.getDirectory()
  for (const name of names)
    folder = await folder.getDirectoryHandle(name, { create: true })
  const handle = await folder.getFileHandle(name, { create: true })
  const file: SyncFile = await (handle as any).createSyncAccessHandle()
  try {
    if (file.getSize() !== size)
      throw new Error('somebody else has changed the file')
    write(file, size, bytes)
  }
  finally {
    file.close()
  }
}

// one after another, in the order in which they were asked for
let last = Promise.resolve()

addEventListener('message', ({ data }: MessageEvent<FileWork>) => {
  const { id } = data
  last = last.then(() => append(data)).then(
    () => postMessage({ id } satisfies FileWorkResult),
    ({ name, message }: Error) => postMessage({ id, error: { name, message } } satisfies FileWorkResult),
  )
})
