import type { DownInfo } from '@/store/downloads'
import type { ProgressReport } from '@/store/learning/records'
import { ref } from 'vue'
import { watchedPercent } from '@/components/course/video-record'
import { onUnload } from '@/platform/pages'
import { keepProgress, knownProgress, progressReport } from '@/store/learning/records'
import { sendDownloadProgress } from '@/store/learning/reports'

// What is studied without a network counts as on the study page, once the server can be told.

// the tabs show what sounds, also when no network can bring what they need for it
const prepareTabs = () => import('@/components/audio/now-playing.vue')
prepareTabs().catch(() => {})

/** A download as learning records name its lesson. An album's audio belongs to no course, and has no `materialId`. */
function toLesson({ courseId, materialId, unionId, videoAudioId, type }: DownInfo) {
  const isAlbum = Number(unionId) > 0
  return { courseId, materialId, albumId: unionId, id: videoAudioId, conType: type === 1 ? (isAlbum ? 7 : 3) : (isAlbum ? 6 : 5) }
}

/** Where the learner goes on, in seconds. */
export const placeIn = (row: DownInfo) => knownProgress(toLesson(row)).duration

export const percentIn = (row: DownInfo) => knownProgress(toLesson(row)).playProcess

/** A lesson that was left half-way when it was studied again is not over. */
export const isOver = (row: DownInfo) => percentIn(row) >= 100 && !placeIn(row)

/** Downloads as the queue plays them. */
export function tracksWithProgress(rows: readonly DownInfo[]) {
  return rows.map(({ type, ...row }) => {
    const lesson = toLesson({ ...row, type })
    return {
      ...row,
      audioId: lesson.id,
      albumid: lesson.albumId,
      conType: lesson.conType,
      // of a long list only what plays is looked up, and then it is the latest
      get playProgress() {
        return knownProgress(lesson).playProcess
      },
    }
  })
}

/** Reports how far a film is, as the store does for audio. */
export function useFilmProgress() {
  const startAt = ref(0)
  let lesson: ReturnType<typeof toLesson> | undefined
  let isFinished = false
  let unsent: ProgressReport | undefined

  function report() {
    if (unsent)
      sendDownloadProgress(unsent)
    unsent = undefined
  }
  onUnload(report)

  function keep(playProcess: number, duration: number) {
    if (lesson && Number(lesson.materialId))
      keepProgress(unsent = progressReport(lesson, { playProcess: isFinished ? 100 : playProcess, duration }))
  }

  return {
    startAt,
    report,
    /** Another download takes its turn. */
    begin(row: DownInfo) {
      report()
      lesson = row.type === 1 ? toLesson(row) : undefined
      isFinished = Boolean(lesson) && knownProgress(lesson!).playProcess >= 100
      startAt.value = lesson ? placeIn(row) : 0
    },
    moveTo(seconds: number, length: number) {
      const percent = watchedPercent(seconds, length)
      keep(percent, percent === 100 ? 0 : seconds)
    },
    finish() {
      isFinished = true
      keep(100, 0)
      report()
    },
  }
}
