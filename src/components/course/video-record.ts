import type { Id, PlayRecord } from '@/common/contents'
import { getStorage, setStorage } from '@/platform/storage'
import { CLEARPLAYREADDATETIME, playReadTime } from '@/store/coins'
import { keepProgress, progressReport, RecordType, sendProgress, sendRecord, vueTaskEnd4Course } from '@/store/learning'

/** How much of a video was watched, in whole percent. What has been begun counts, unlike with audio. */
export function watchedPercent(seconds: number, length: number): number {
  return length > 0 ? Math.min(100, Math.ceil(Math.round(seconds * 10_000 / length) / 100)) : 0
}

let endLast: (() => void) | undefined

/** Only one lesson's record is open at a time, and the last video may have been paused on another page. */
export const endVideoRecord = () => endLast?.()

/** Reports how a video is watched, as the store does for audio. */
export function createVideoRecord(lesson: PlayRecord, endTask = vueTaskEnd4Course) {
  let seconds = 0
  /** The film has moved since the last report. */
  let hasMoved = false
  let isPaused = false
  let isLeft = false
  /** The server's record, or that it is about to open. */
  let record: Id | 'opening' | undefined

  const percent = () => watchedPercent(seconds, Number(lesson.durationTotal))
  // what another page plays meanwhile has a record of its own
  const isOpen = () => record === 'opening' || (record !== undefined && record === getStorage('courseMaterialRecordId'))

  function progress(playProcess = percent()) {
    return progressReport(lesson, { playProcess: Number(lesson.playProgress) >= 100 ? 100 : playProcess, duration: playProcess === 100 ? 0 : seconds })
  }

  function playProgress() {
    if (hasMoved && seconds)
      sendProgress(progress(), endTask)
    hasMoved = false
  }

  function report(type: 0 | 1 | 2 | 3, playProcess = percent(), endedId?: Id) {
    return sendRecord(type, lesson, { playProcess, duration: seconds }, endedId)
  }

  /** There is leave to watch it. */
  async function start() {
    if (isLeft || isOpen())
      return
    record = 'opening'
    endLast = end
    record = await report(RecordType.start)
    if (isLeft)
      end()
  }

  function play() {
    playReadTime()
    if (!isOpen())
      start()
    else if (isPaused)
      report(RecordType.resume)
    isPaused = false
  }

  function pause() {
    CLEARPLAYREADDATETIME()
    isPaused = true
    playProgress()
    if (isOpen())
      report(RecordType.pause)
  }

  function moveTo(position: number) {
    if (isLeft)
      return
    seconds = position
    hasMoved = true
    keepProgress(progress())
  }

  function end(playProcess?: number) {
    if (record === 'opening' || !isOpen())
      return
    const endedId = record
    record = undefined
    setStorage('courseMaterialRecordId', null)
    report(RecordType.end, playProcess, endedId)
  }

  /** It was watched to its end. Resolves to true once the server knows. */
  function finish() {
    CLEARPLAYREADDATETIME()
    end(100)
    hasMoved = false
    return sendProgress(progress(100), endTask)
  }

  function leave() {
    isLeft = true
    CLEARPLAYREADDATETIME()
    playProgress()
    end()
  }

  return { start, play, pause, moveTo, finish, leave, percent }
}
