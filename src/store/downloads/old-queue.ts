import type { Kept, Media, Need } from './media'
import type { Failure } from './turns'
import type { LegacyDownload } from '@/store'
import { isSame } from '@/common/contents'
import { time3 } from '@/common/time'
import { getStoredList, setStorage } from '@/platform/storage'
import { readLegacyDownloads, store } from '@/store'

// The list that the older download pages fill and show. What is finished moves to the table when the app starts next.

interface OldWorld {
  media: Media
  userId: () => string
  isOnline: () => Promise<boolean>
  explain: (error: unknown) => Failure
  toast: (message: string) => void
}

const waiting = 0
const running = 2
const failed = 3
const done = 4

/** The file of a record, named as a row of the table names its own. */
export function toKept({ id, type, videoAudioId, name = '' }: LegacyDownload): Kept {
  return { url: id, type: type === 1 ? 1 : 0, videoAudioId: String(videoAudioId), name, isOld: 1 }
}
const isSameFile = (one: LegacyDownload) => (other: LegacyDownload) => one.id === other.id && one.type === other.type

/** The records of all who use this phone. */
const oldList = () => [...getStoredList<LegacyDownload>('downDataAll'), ...store.downData]

/** Whether any learner's record of the older lists needs the file. */
export const isInOldList = ({ url, type }: Pick<Need, 'url' | 'type'>) => oldList().some(record => record.id === url && record.type === type)

/** Whether the file of another lesson in the older lists was called the same. */
export const isNameInOldList = ({ url, name }: Pick<Kept, 'url' | 'name'>) => oldList().some(record => record.id !== url && record.name === name)

export function createOldQueue({ media, userId, isOnline, explain, toast }: OldWorld) {
  let task: { record: LegacyDownload, ending: AbortController } | undefined
  let isCutOff = false

  /** The records of all who use this phone are stored together. */
  function save() {
    const others = getStoredList<LegacyDownload>('downDataAll').filter(record => record.userId && !isSame(record.userId, userId()))
    setStorage('downDataAll', [...others, ...store.downDataAll])
  }

  async function downFile() {
    const record = store.downData.find(({ state }) => state !== failed && state !== done)
    store.isDown = record ? 1 : 0
    if (!record) {
      if (store.downData.some(({ state }) => state === done))
        toast('全部下载完成')
      return
    }
    const own = task = { record, ending: new AbortController() }
    record.state = running
    const failure = await media.fetch(toKept(record), fraction => (record.progress = Math.round(10_000 * fraction) / 100), own.ending.signal)
      .then(() => undefined, explain)
    if (task !== own)
      return
    task = undefined
    isCutOff = Boolean(failure?.isPassing) && !await isOnline()
    if (isCutOff) {
      record.state = waiting
      store.isDown = 0
      return
    }
    if (failure) {
      record.state = failed
      toast(failure.message)
    }
    else {
      [...store.downData, ...store.downDataAll].filter(isSameFile(record)).forEach(other =>
        Object.assign(other, { status: 1, state: done, progress: 100, sumbitDownloadTime: time3() }))
      save()
    }
    if (failure?.isForAll)
      store.isDown = 0
    else
      downFile()
  }

  function stop() {
    const { record, ending } = task ?? {}
    task = undefined
    isCutOff = false
    store.isDown = 0
    ending?.abort()
    if (record)
      record.state = waiting
  }

  return {
    /** Puts the records of a batch into the queue. What failed before is tried again. */
    add(records: readonly LegacyDownload[]) {
      store.downData.filter(({ state }) => state === failed).forEach(record => (record.state = waiting))
      const own = records.map(record => ({ ...record, userId: userId() }))
      store.downDataAll = [...store.downDataAll, ...own]
      store.downData = [...store.downData, ...own]
      save()
      if (!store.isDown)
        downFile()
    },

    /** Takes these lessons out of both lists, with the files that nobody else needs. */
    deleteStorageSync(records: readonly LegacyDownload[]) {
      const isDeleted = (record: LegacyDownload) => records.some(({ videoAudioId, type }) => isSame(videoAudioId, record.videoAudioId) && type === record.type)
      const gone = [...store.downDataAll, ...store.downData].filter(isDeleted)
      const isRunning = task && isDeleted(task.record)
      if (isRunning)
        stop()
      store.downDataAll = store.downDataAll.filter(record => !isDeleted(record))
      store.downData = store.downData.filter(record => !isDeleted(record))
      save()
      gone.forEach(record => media.remove(toKept(record)).catch(error => console.error('file not deleted', error)))
      if (isRunning)
        downFile()
    },

    /** Forgets records that are in the table now. */
    drop(records: readonly LegacyDownload[]) {
      store.downDataAll = store.downDataAll.filter(record => !records.includes(record))
      save()
    },

    /** Another tab has changed what is stored. What is on its way here is known only here. */
    reread() {
      store.downDataAll = [...readLegacyDownloads(userId()), ...store.downDataAll.filter(({ status }) => status !== 1)]
    },

    heedNetwork: (isConnected: boolean) => void (isCutOff && isConnected && downFile()),

    stop,

    /** Another learner uses the phone, or none. */
    forget() {
      stop()
      store.downData = []
      store.downDataAll = readLegacyDownloads(userId())
    },
  }
}
