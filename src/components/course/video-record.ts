import type { Id, PlayRecord } from '@/common/contents'
import { startingPoint } from '@/components/video/playback'
import { getStorage, setStorage } from '@/platform/storage'
import { CLEARPLAYREADDATETIME, playReadTime } from '@/store/account/coins'
import { vueTaskEnd4Course } from '@/store/learning/camp-task'
import { RecordType, sendRecord } from '@/store/learning/lesson-record'
import { keepProgress, learner, progressReport } from '@/store/learning/records'
import { sendProgress } from '@/store/learning/reports'
import { isNetworkBack } from '@/store/playback/network-return'

/** How much of a video was watched, in whole percent. At least 1 once it has started, unlike with audio. */
export function watchedPercent(seconds: number, length: number): number {
  return length > 0 ? Math.min(100, Math.ceil(Math.round(seconds * 10_000 / length) / 100)) : 0
}

let endLast: (() => void) | undefined

/** Closes the record of the last video, which may have been paused on another page. Only one record is open at a time. */
export const endVideoRecord = () => endLast?.()

/** Reports to the server how a video is watched, as the store does for audio. For a task, the server also hears that it begins. */
export function createVideoRecord(lesson: PlayRecord, endTask = vueTaskEnd4Course, isTask = false) {
  const { userId } = learner()
  /** A learner who signs in above a video that rests has not watched it. */
  const isOwn = () => learner().userId === userId
  let seconds = startingPoint(lesson.playTime, Number(lesson.durationTotal))
  /** The video has played on since the last report. */
  let hasMoved = false
  let isPaused = false
  let isLeft = false
  /** The id of the server's record, or what brings it while it is being created. */
  let record: Id | Promise<Id | undefined> | undefined

  const percent = () => watchedPercent(seconds, Number(lesson.durationTotal))
  // once another page plays something, the stored id is that of its record
  const isOpen = () => record instanceof Promise || (record !== undefined && record === getStorage('courseMaterialRecordId'))

  function progress(playProcess = percent()) {
    return progressReport(lesson, { playProcess: Number(lesson.playProgress) >= 100 ? 100 : playProcess, duration: playProcess === 100 ? 0 : seconds })
  }

  function playProgress() {
    if (hasMoved && isOwn())
      sendProgress(progress(), endTask)
    hasMoved = false
  }

  function report(type: 0 | 1 | 2 | 3, playProcess = percent(), endedId?: Id) {
    return sendRecord(type, lesson, { playProcess, duration: seconds }, endedId)
  }

  /** The server allows this learner to watch the video. */
  async function start() {
    if (isLeft || isOpen())
      return
    if (isTask)
      sendProgress(progress(), endTask)
    const opening = record = report(RecordType.start)
    endLast = end
    const id = await opening
    if (record === opening)
      record = id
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
    // a film that waits where it was left has nothing new to tell; players round what another phone's has told
    if (isLeft || Math.abs(position - seconds) < 0.01 || !isOwn())
      return
    seconds = position
    hasMoved = true
    keepProgress(progress(), endTask)
    // no pause follows that would report where it was moved while it rests
    if (isPaused)
      playProgress()
  }

  function end(playProcess?: number) {
    if (!isOpen())
      return
    const endedId = record instanceof Promise ? undefined : record
    record = undefined
    if (endedId)
      setStorage('courseMaterialRecordId', null)
    report(RecordType.end, playProcess, endedId)
  }

  /** The video was watched to its end. Resolves to true once the server has recorded that. */
  async function finish() {
    CLEARPLAYREADDATETIME()
    end(100)
    hasMoved = false
    isPaused = true
    const stoodAt = seconds
    const tell = () => sendProgress(progress(100), endTask)
    // the learner may watch it again while there is no network
    return await tell() || (await isNetworkBack() && !isLeft && seconds === stoodAt && isOwn() && tell())
  }

  function leave() {
    isLeft = true
    CLEARPLAYREADDATETIME()
    playProgress()
    end()
  }

  return { start, play, pause, moveTo, finish, leave }
}
