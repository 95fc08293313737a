import type { Directory, FilesystemPlugin } from '@capacitor/filesystem'
import { registerPlugin } from '@capacitor/core'
import { isPhoneApp } from './device'

export const Filesystem = registerPlugin<FilesystemPlugin>('Filesystem')
const directory = 'CACHE' as Directory.Cache

// The phone's cache folder holds pictures and replies that its web view has stored. The session, the database and
// downloaded lessons are stored elsewhere.

async function listFiles(path: string) {
  return (await Filesystem.readdir({ directory, path })).files
}

async function sizeOf(path: string): Promise<number> {
  const sizes = (await listFiles(path)).map(({ name, type, size }) => type === 'directory' ? sizeOf(`${path}/${name}`) : size)
  return sum(await Promise.all(sizes))
}

function sum(sizes: Iterable<number>) {
  return [...sizes].reduce((total, size) => total + size, 0)
}

/** The size in bytes of everything that can be deleted without losing data. */
export async function getCacheSize(): Promise<number> {
  if (isPhoneApp)
    return sizeOf('')
  // a browser only knows what was loaded since the app was opened; replies of `fetch` are not cached
  const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  const kept = loaded.filter(({ initiatorType }) => initiatorType !== 'fetch')
  return sum(new Map(kept.map(({ name, encodedBodySize }) => [name, encodedBodySize])).values())
}

/** `clearUrl` is an address whose reply tells the browser to clear its cache, which a page cannot do by itself. */
export async function clearCache(clearUrl: string) {
  if (isPhoneApp) {
    await Promise.all((await listFiles('')).map(({ name: path, type }) => type === 'directory'
      ? Filesystem.rmdir({ directory, path, recursive: true })
      : Filesystem.deleteFile({ directory, path })))
    return
  }
  const { ok, status } = await fetch(clearUrl)
  if (!ok)
    throw new Error(`status ${status}`)
  performance.clearResourceTimings()
}

/** The address of a file in the cache folder, which the phone may delete at any time. */
export async function placeInCache(path: string): Promise<string> {
  return (await Filesystem.getUri({ directory, path })).uri
}
