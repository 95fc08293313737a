import type { PlayInfo } from '.'
import { request } from '@/platform/http'
import { getStorage, setStorage } from '@/platform/storage'
import { emptyTask, store } from '.'

/** What happens to a lesson's listening record. */
export const RecordType = { start: 0, pause: 1, resume: 2, end: 3 } as const

export interface ListeningRecord {
  type: 0 | 1 | 2 | 3
  /** The track played to its end. */
  isOver?: boolean | null
  /** Copies taken when it happened: playback may have moved on since. */
  playObj: Record<string, any>
  playinfo: PlayInfo
  /** The record that an end closes. Its caller empties the storage key first, so that it is closed once. */
  courseMaterialRecordId?: string | number | null
}

/** How much of a track was played, in whole percent; the last one counts as all. */
export function playedPercent({ current_value, duration_value }: Pick<PlayInfo, 'current_value' | 'duration_value'>): number {
  if (!(duration_value > 0))
    return 0
  const percent = Math.floor(Math.round(current_value / duration_value * 10_000) / 100)
  return percent >= 99 ? 100 : percent
}

/** Who learns, for the records of the data server. */
export function learner() {
  return {
    dataSource: 1,
    macAddress: store.deviceMac,
    userId: store.userBaseInfo ? store.userBaseInfo.userId : '',
    alias: store.vuex_userInfo ? store.vuex_userInfo.alias : '',
  }
}

function lessonOf({ courseId, materialId, id, albumId, conType }: Record<string, any>) {
  return { courseId, materialId, conId: id, albumId, conType }
}

/** The server's texts of the open record, sent back as they came. */
const keys = ['courseMaterialRecordId', 'palyPauseId', 'playStartTime', 'playTime'] as const

function recordBody(record: ListeningRecord) {
  const { type, playObj, playinfo, courseMaterialRecordId } = record
  const [openId, palyPauseId, playStartTime, playTime] = keys.map(key => getStorage(key) ?? null)
  if (type === RecordType.start)
    return { type, ...lessonOf(playObj), ...learner() }
  if (type === RecordType.resume)
    return { type, id: openId, playStartTime }
  const id = type === RecordType.end ? courseMaterialRecordId : openId
  return { type, id, palyPauseId, playProcess: playedPercent(playinfo), playStartTime, duration: playinfo.current_value, playTime }
}

const openRecord = () => getStorage<string | number>('courseMaterialRecordId') ?? null

/** Reports to the data server how a course lesson is listened to. */
export async function courseMaterialRecord(record: ListeningRecord) {
  const { type, playObj, courseMaterialRecordId } = record
  const isLesson = [5, 6].includes(Number(playObj.conType)) || Boolean(playObj.id)
  if (!isLesson || !store.userBaseInfo || !store.userBaseInfo.userId)
    return
  if (type !== RecordType.resume)
    vuexPlayProgress(record)
  const openId = openRecord()
  // a record that never opened, or is closed, has nothing to pause or to end
  if ((type === RecordType.pause && !openId) || (type === RecordType.end && !courseMaterialRecordId))
    return
  const reply = await post(store.dataUrl, '/api/data/courseMaterialRecord', recordBody(record))
  if (reply?.code !== 200)
    return
  // the learner may have gone on to another lesson before the answer came
  if (type === RecordType.end) {
    if ([null, courseMaterialRecordId].includes(openRecord()))
      keys.forEach(key => setStorage(key, null))
    return
  }
  if (openRecord() !== openId || store.playObj.id !== playObj.id)
    return
  const { id, ...times } = reply.data ?? {}
  setStorage('courseMaterialRecordId', id)
  setStorage('palyPauseId', times.palyPauseId)
  setStorage('playStartTime', times.playStartTime)
  if (type !== RecordType.pause)
    setStorage('playTime', times.playTime)
}

/** Reports how far the learner is, and the end of a cohort task that the lesson was for. */
export async function vuexPlayProgress({ type, isOver, ...copies }: ListeningRecord) {
  const { playObj, playinfo } = type === RecordType.end ? copies : store
  const body = {
    ...lessonOf(playObj),
    ...learner(),
    duration: isOver ? 0 : playinfo.current_value,
    playProcess: isOver || playObj.playProgress >= 99 ? 100 : playedPercent(playinfo),
  }
  const reply = await post(store.dataUrl, '/api/data/playProgress', body)
  if (reply && body.playProcess >= 100 && isWaitingFor(body))
    vueTaskEnd4Course(body)
}

type Lesson = ReturnType<typeof lessonOf>

/** Whether the task that the learner came from is about this lesson. */
function isWaitingFor(lesson: Lesson) {
  return (['conId', 'conType', 'courseId', 'materialId'] as const).every(key => String(store.taskData[key]) === String(lesson[key]))
}

/** Reports a cohort task as done. One report at a time; one that fails is sent again with the next progress. */
export async function vueTaskEnd4Course(body: Lesson) {
  if (store.taskEndFlag)
    return
  store.taskEndFlag = true
  const { trainingCampId, trainingCampContentId, trainingCampTaskId, weekId, taskEnterTime } = store.taskData
  const path = taskEnterTime
    ? '/api/privateSchool/taskEnd4CoursePS'
    : weekId ? '/api/trainingCamp/taskEnd4CourseWeek' : '/api/trainingCamp/taskEnd4Course'
  const reply = await post(store.courseUrl, path, {
    ...body,
    trainingCampId,
    trainingCampContentId,
    trainingCampTaskId,
    ...weekId && { weekId },
    ...taskEnterTime && { taskEnterTime },
    token: store.token,
  })
  // another task may have been opened meanwhile
  if (reply?.code === 200 && reply.data && isWaitingFor(body) && store.taskData.trainingCampTaskId === trainingCampTaskId)
    store.taskData = emptyTask()
  store.taskEndFlag = false
}

/** These reports go past the pipeline; one that is lost is logged and changes nothing. */
async function post(server: string, path: string, data: object) {
  try {
    return (await request({ method: 'POST', url: server + path, data })).data
  }
  catch (error) {
    console.warn('not reported', path, (error as Error).message)
    return undefined
  }
}
