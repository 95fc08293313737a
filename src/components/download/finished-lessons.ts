import type { LegacyDownload } from '@/store'
import type { DownInfo } from '@/store/downloads'
import { buildLocalAudioUrl } from '@/platform/downloads'
import { store } from '@/store'
import { DOWN_INIT, download, prepare, toKept } from '@/store/downloads'

/** A lesson on this phone, whichever pages have downloaded it. */
type FinishedLesson = ReturnType<typeof toKept> & Pick<LegacyDownload | DownInfo, 'courseId' | 'unionId' | 'title' | 'photo' | 'duration'>

/** The learner's audios (0) or films (1) that are on this phone. */
export async function findFinished(type: 0 | 1): Promise<FinishedLesson[]> {
  await DOWN_INIT()
  const earlier = store.downDataAll.filter(({ status }) => status === 1).map(record => ({ ...record, ...toKept(record) }))
  const own = download.downloadListNew.filter(({ isDown }) => isDown)
  return [...earlier, ...own].filter(lesson => lesson.type === type)
}

/** Audios as the queue plays them. Players find them by the address that they came from, and the first one at once. */
export async function prepareTracks(lessons: FinishedLesson[], first: FinishedLesson) {
  if (first.url)
    await prepare(first)
  return Promise.all(lessons.map(async ({ videoAudioId, title, photo, duration, url, name }) =>
    ({ audioId: videoAudioId, title, photo, duration, aliUrl: url || await buildLocalAudioUrl(name) })))
}
