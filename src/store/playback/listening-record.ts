import type { ListeningRecord } from '@/store/learning/lesson-record'
import { kindOf } from '@/common/contents'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { playReadTime } from '@/store/account/coins'
import { closeFreeView, openFreeView } from '@/store/learning/free-view'
import { courseMaterialRecord, isRecordOpening, keepAudioProgress, RecordType, sendDownloadedAudioProgress } from '@/store/learning/lesson-record'

// What is heard of a course has a record of its own: one for its learners, another for those who try it.

/** A lesson of a course is heard. A film keeps its own record. */
export function isLesson() {
  const { kind, audioType } = store.audioOrigin
  return (kind === 'lesson' || audioType === 1) && kindOf(store.playObj.conType) === 'audio'
}

/** A lesson of a course is heard from the learner's downloads: it counts, but there may be no server to open a record. */
function isDownloadedLesson() {
  const { audioOrigin: { kind }, playObj } = store
  return kind === 'download' && Number(playObj.materialId) > 0
}

function reportDownload(isOver = false) {
  if (isDownloadedLesson())
    sendDownloadedAudioProgress(isOver)
}

function report(type: ListeningRecord['type'], more: Pick<ListeningRecord, 'isOver' | 'isTold' | 'courseMaterialRecordId'> = {}) {
  if (isLesson())
    courseMaterialRecord({ type, ...more, playObj: { ...store.playObj }, playinfo: { ...store.playinfo } })
}

/** What rests where it was reported: there is nothing new to tell, and the learner may have gone on with the course on another phone. */
const told = new WeakSet<object>()

export function reportSound() {
  told.delete(store.playObj)
  report(getStorage('courseMaterialRecordId') ? RecordType.resume : RecordType.start)
  const { kind, audioType } = store.audioOrigin
  if (audioType === 2) {
    const { courseId, materialId, id, conType } = store.playObj
    openFreeView({ courseId, materialId, conId: id, conType })
  }
  // only the players of courses earn the day's coins
  if (kind !== 'list')
    playReadTime()
}

export function reportPause() {
  report(RecordType.pause)
  reportDownload()
  // a trial has no pauses: going on is another one
  closeFreeView(store.playinfo.id)
  told.add(store.playObj)
}

/** The learner is further on. */
export function reportTime() {
  told.delete(store.playObj)
  if (isLesson() || isDownloadedLesson())
    keepAudioProgress()
}

/** Closes the open record, or the one that is being opened. A course lesson played to its end counts even without one. */
export function closeListeningRecord(isOver = false) {
  closeFreeView(store.playinfo.id)
  // the lesson stays finished, also when it plays again before the server knows
  if (isOver)
    store.playObj.playProgress = 100
  const isTold = told.has(store.playObj) && !isOver
  told.add(store.playObj)
  if (!isTold)
    reportDownload(isOver)
  const courseMaterialRecordId = getStorage('courseMaterialRecordId')
  if (!isLesson() || !(courseMaterialRecordId || isOver || isRecordOpening(store.playObj.id)))
    return
  setStorage('courseMaterialRecordId', null)
  report(RecordType.end, { isOver, isTold, courseMaterialRecordId })
}
