import type { LegacyDownload } from '@/store'
import type { DownInfo } from '@/store/downloads'
import type { Source } from '@/store/downloads/copies'
import { toRaw } from 'vue'
import { store } from '@/store'
import { DOWN_INIT, download, findFilm, findOldFile, prepare } from '@/store/downloads'

/** A lesson on this phone, whichever pages have downloaded it. */
export interface FinishedLesson extends Pick<LegacyDownload | DownInfo, 'courseId' | 'unionId' | 'videoAudioId' | 'title' | 'name' | 'photo' | 'duration'> {
  /** Where it plays from; undefined when its file is gone. */
  find: () => Promise<Source | undefined>
}

/** Players take another address for another track, so a file keeps its own while the app runs. */
const sources = new WeakMap<LegacyDownload, Source>()

async function findOld(record: LegacyDownload) {
  const source = sources.get(record) ?? await findOldFile(record)
  if (source)
    sources.set(record, source)
  return source
}

/** The learner's audios (0) or films (1) that are on this phone. */
export async function findFinished(type: 0 | 1): Promise<FinishedLesson[]> {
  await DOWN_INIT()
  const earlier = store.downDataAll.filter(record => record.type === type && record.status === 1)
  const own = download.downloadListNew.filter(row => row.type === type && row.isDown)
  return [
    ...earlier.map(record => ({ ...record, find: () => findOld(toRaw(record)) })),
    // players find these audios by the address that they came from
    ...own.map(row => ({ ...row, find: () => type ? findFilm(row.videoAudioId) : prepare(row).then(() => ({ uri: row.url })) })),
  ]
}

/** Audios as the queue plays them. */
export function toTracks(lessons: FinishedLesson[]) {
  return Promise.all(lessons.map(async ({ videoAudioId, title, photo, duration, find }) =>
    ({ audioId: videoAudioId, title, photo, duration, aliUrl: (await find())?.uri ?? '' })))
}
