import { keepOpen } from './browser-table'

// Photos on their way to a server outlive the app's end. Texts are kept in `storage.ts`.

function request<Result>(start: () => IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    const asked = start()
    asked.onsuccess = () => resolve(asked.result)
    asked.onerror = () => reject(asked.error)
  })
}

const open = keepOpen('photos', 'files')

async function run<Result>(mode: IDBTransactionMode, work: (files: IDBObjectStore) => IDBRequest<Result>) {
  const database = await open()
  return request(() => work(database.transaction('files', mode).objectStore('files')))
}

/** Keeps a file under a place and a name of its own. Where the phone has no room, it is only not kept. */
export async function keepPhoto(place: string, name: string, file: Blob) {
  await run('readwrite', files => files.put(file, [place, name])).catch(error => console.warn('not kept', place, error))
}

export async function dropPhoto(place: string, name: string) {
  await run('readwrite', files => files.delete([place, name])).catch(() => {})
}

/** What is kept at a place, in the order of the names. */
export async function keptPhotos(place: string): Promise<{ name: string, file: Blob }[]> {
  const all = IDBKeyRange.bound([place], [place, []])
  const [keys, files] = await Promise.all([run('readonly', files => files.getAllKeys(all)), run<Blob[]>('readonly', files => files.getAll(all))])
    .catch(() => [[], []])
  return files.map((file, index) => ({ file, name: (keys[index] as string[])[1]! }))
}
