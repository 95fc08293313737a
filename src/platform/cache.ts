import { registerPlugin } from '@capacitor/core'
import { isPhoneApp } from './device'

interface CachedFile { name: string, type: 'file' | 'directory', size: number }
interface Place { directory: 'CACHE', path: string }

const Filesystem = registerPlugin<{
  readdir: (place: Place) => Promise<{ files: CachedFile[] }>
  rmdir: (place: Place & { recursive: boolean }) => Promise<void>
  deleteFile: (place: Place) => Promise<void>
  getUri: (place: Place) => Promise<{ uri: string }>
}>('Filesystem')

// The phone's cache folder holds the pictures and replies that its web view keeps. The session, the database and
// downloaded lessons live elsewhere.

async function listFiles(path: string) {
  return (await Filesystem.readdir({ directory: 'CACHE', path })).files
}

async function sizeOf(path: string): Promise<number> {
  const sizes = (await listFiles(path)).map(({ name, type, size }) => type === 'directory' ? sizeOf(`${path}/${name}`) : size)
  return sum(await Promise.all(sizes))
}

function sum(sizes: Iterable<number>) {
  return [...sizes].reduce((total, size) => total + size, 0)
}

/** How many bytes are kept only to show things sooner. */
export async function getCacheSize(): Promise<number> {
  if (isPhoneApp)
    return sizeOf('')
  // a browser tells only what this run has loaded; of that it keeps everything but the servers' replies
  const loaded = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  const kept = loaded.filter(({ initiatorType }) => initiatorType !== 'fetch')
  return sum(new Map(kept.map(({ name, encodedBodySize }) => [name, encodedBodySize])).values())
}

/** `clearUrl` is where a browser is told to forget what it keeps of the site: only a server can do that. */
export async function clearCache(clearUrl: string) {
  if (isPhoneApp) {
    await Promise.all((await listFiles('')).map(({ name: path, type }) => type === 'directory'
      ? Filesystem.rmdir({ directory: 'CACHE', path, recursive: true })
      : Filesystem.deleteFile({ directory: 'CACHE', path })))
    return
  }
  const { ok, status } = await fetch(clearUrl)
  if (!ok)
    throw new Error(`status ${status}`)
  performance.clearResourceTimings()
}

/** The address of a file that may go with the cache. */
export async function placeInCache(path: string): Promise<string> {
  return (await Filesystem.getUri({ directory: 'CACHE', path })).uri
}
