import { keepOpen } from './browser-table'

// Where a browser keeps the images of databases.

const openStore = keepOpen('databases', 'images')

async function get<Result>(key: string) {
  const store = await openStore()
  return new Promise<Result | undefined>((resolve, reject) => {
    const request = store.transaction('images').objectStore('images').get(key)
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}

export const getImage = (name: string) => get<Uint8Array>(name)

/** Counts what was written; 0 when there is no image yet. */
export const getVersion = async (name: string) => await get<number>(`${name} version`) ?? 0

/** Stores both or neither. */
export async function saveImage(name: string, image: Uint8Array, version: number) {
  const store = await openStore()
  return new Promise<void>((resolve, reject) => {
    const change = store.transaction('images', 'readwrite')
    change.objectStore('images').put(image, name)
    change.objectStore('images').put(version, `${name} version`)
    change.oncomplete = () => resolve()
    change.onabort = change.onerror = () => reject(change.error)
  })
}
