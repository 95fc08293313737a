import type { Id } from '@/common/contents'
import { playFilmsFrom } from '@/common/video'
import { hasDatabase } from '@/platform/database'
import { store } from '@/store'

// What the app needs of the learner's downloads at all times: where they play from. `store/downloads/` keeps it up to
// date, and is loaded only for those who have any.

/** The downloads, if there may be any. */
async function findDownloads() {
  if (store.token && (store.downDataAll.length || await hasDatabase('redade')))
    return import('@/store/downloads')
}

/** Somebody has signed in, or the app begins. */
export const startDownloads = async () => (await findDownloads())?.DOWN_INIT()

/** Starts them, too, and notes which of them are for members. */
export const checkMemberCourses = async () => (await findDownloads())?.getVuRiviCourseLit()

// the first film of a run may be wanted before they have been read
playFilmsFrom(async videoId => (await findDownloads())?.findFilm(videoId))

let stop = () => {}
/** Nothing is fetched any more until the learner asks for it. */
export const stopDownloads = () => stop()
export function stopDownloadsWith(run: () => void) {
  stop = run
}

const addresses = new Map<string, string>()

const fileOf = (url: string) => url.split('?')[0]!
/** An address may have been signed anew. Its file alone does not name a lesson, but together with the lesson's id it does. */
const keyOf = (id: Id, url: string) => `${id} ${fileOf(url)}`

interface LocalCopy { id: Id, url: string, address: string }

export function setLocalCopies(copies: readonly LocalCopy[]) {
  addresses.clear()
  for (const { id, url, address } of copies) {
    addresses.set(url, address)
    addresses.set(keyOf(id, url), address)
  }
}

/** The address of an audio on this phone, if it is there. */
export function findLocalCopy({ id, url }: { id: Id, url: string }): string | undefined {
  return addresses.get(url) ?? addresses.get(keyOf(id, url))
}

/** Forgets a copy that cannot be played. */
export function dropLocalCopy(address: string) {
  addresses.forEach((value, key) => value === address && addresses.delete(key))
}
