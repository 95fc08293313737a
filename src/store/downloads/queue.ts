import type { DownloadTable, NewRow } from './sqlite'
import type { Turn, TurnWorld } from './turns'
import type { CourseDownloads, DownInfo, NewDownload } from './types'
import { createRows } from './rows'
import { courseDownItemList, download } from './state'
import { createTurns } from './turns'
import { status } from './types'

/** What the queue needs of the world. */
export interface QueueWorld extends TurnWorld {
  table: DownloadTable
  media: TurnWorld['media'] & {
    /** Deletes the file, unless somebody's row needs it. */
    remove: (row: DownInfo) => Promise<void>
  }
  /** Whether anything was ever downloaded. If not, the database stays closed until something is. */
  isUsed: () => Promise<boolean>
  /** The learner whose downloads these are; empty for a guest. */
  userId: () => string
  /** Rows have changed, which other tabs show, too. */
  changed: () => void
}

/** What pages and the app ask for. */
export function createQueue(world: QueueWorld) {
  const { table, media, isUsed, userId, toast, changed } = world
  const rows = createRows(world)
  const { find, write } = rows
  const { take, leave, end, begin, isOn, running, DOWN_OVER, heedNetwork } = createTurns(world, rows)
  let loading: Promise<void> | undefined
  let adding = Promise.resolve()

  async function refill() {
    await rows.read(running())
    // another tab may have deleted what is on its way here
    if (running() && !download.downloadListNew.includes(running()!)) {
      end()
      DOWN_OVER()
    }
  }

  /** Reads the learner's downloads, once in a run. What ran when the app was closed is paused. */
  function DOWN_INIT(): Promise<void> {
    if (!userId())
      return Promise.resolve()
    loading ??= load().catch((error) => {
      loading = undefined
      console.warn('downloads not read', error)
      toast('初始化下载器失败')
      throw error
    })
    return loading.catch(() => {})
  }

  async function load() {
    const owner = userId()
    if (await isUsed()) {
      await table.updateDownInfoStatusByUserId({ userId: owner, status: status.paused })
      await refill()
    }
    // somebody else's may be on their way by now
    if (owner === userId())
      download.isLoaded = true
  }

  /** A lesson that was not chosen yet. One that was goes on, if nothing else runs. */
  function START(lesson: NewDownload): Promise<void> {
    // two taps make one row
    return adding = adding.then(() => add(lesson))
  }

  async function add(lesson: NewDownload) {
    await DOWN_INIT()
    const owner = userId()
    if (!download.isLoaded)
      return
    const listed = find(lesson)
    if (listed && (listed.url === lesson.url || listed.isDown))
      return listed.isDown ? undefined : begin(listed)
    const own = take()
    try {
      await table.insetDownInfo({ endTime: '0', materialId: '0', ...lesson, userId: owner, status: status.waiting, percent: 0, isDown: 0, isOld: 0 } as NewRow)
      // the lesson's address has changed, so the old one leads nowhere
      if (listed)
        await table.deleteDownInfoByIds([listed.id])
      await refill()
    }
    catch (error) {
      console.error('download not written', error)
      toast('下载失败')
      leave(own)
      return DOWN_OVER()
    }
    changed()
    if (listed)
      removeFiles([listed])
    const row = owner === userId() ? find(lesson) : undefined
    if (row && await media.isWhole(row).catch(() => false)) {
      await write(row, status.finished)
      toast('下载成功')
    }
    // somebody may have ended the queue meanwhile
    if (own && !isOn(own))
      return
    leave(own)
    DOWN_OVER()
  }

  /** A tap: what runs or waits is paused, what is paused or has failed goes on or waits for its turn. */
  async function DOSWN_STATUS(tapped: DownInfo) {
    const row = find(tapped)
    if (!row)
      return
    if (row.status === status.finished) {
      if (await media.isWhole(row).catch(() => true))
        return
      // the system has cleared its file
      row.percent = 0
    }
    if (running() === row) {
      end()
      await write(row, status.paused)
      DOWN_OVER()
    }
    else if (download.isDownLoading) {
      await write(row, row.status === status.waiting ? status.paused : status.waiting)
    }
    else {
      begin(row)
    }
  }

  /** The rows are gone at once, and come back if they cannot be deleted. */
  async function drop(rows: readonly DownInfo[], statement: () => Promise<void>) {
    const owner = userId()
    const gone = new Set(rows.map(({ id }) => id))
    const isLeft = ({ id }: DownInfo) => !gone.has(id)
    const before = download.downloadListNew
    const ended = running() && !isLeft(running()!) ? end() : undefined
    download.downloadListNew = before.filter(isLeft)
    try {
      await statement()
    }
    catch (error) {
      console.error('download not deleted', error)
      toast('删除失败')
      if (owner !== userId())
        return false
      download.downloadListNew = [...before, ...download.downloadListNew.filter(row => !before.includes(row))]
      if (ended)
        begin(ended.row!)
      return false
    }
    // the rows may have been read again meanwhile
    download.downloadListNew = download.downloadListNew.filter(isLeft)
    changed()
    if (ended)
      DOWN_OVER()
    removeFiles(rows, ended)
    return true
  }

  async function removeFiles(rows: readonly DownInfo[], ended?: Turn) {
    await ended?.over
    for (const row of new Map(rows.map(row => [`${row.type} ${row.url}`, row])).values())
      await media.remove(row).catch(error => console.error('file not deleted', error))
  }

  async function DELETE_DOWN(row: DownInfo) {
    if (await drop([row], () => table.deleteDownInfo(row)))
      toast('删除成功')
  }

  /** All of a course that is finished, or all that is not. */
  async function DELETE_BATH({ courseId, isDown }: Pick<CourseDownloads, 'courseId' | 'isDown'>) {
    await drop(courseDownItemList(courseId, isDown), () => table.deleteDownInfoByIsDown({ courseId, isDown, userId: userId() }))
  }

  /** Says only when they could not be deleted. */
  const deleteRows = (rows: readonly DownInfo[]) => drop(rows, () => table.deleteDownInfoByIds(rows.map(({ id }) => id)))

  async function DELETE_DOWN_BATH(rows: readonly DownInfo[]) {
    if (rows[0]?.isDown && await deleteRows(rows))
      toast('删除成功')
  }

  /** Nothing runs any more, and nothing begins by itself. Rows stay as they are. */
  function DOWN_DESTORY() {
    const row = end()?.row
    if (row)
      rows.save(row)
  }

  /** Another learner uses the phone, or none. */
  function forget() {
    DOWN_DESTORY()
    loading = undefined
    Object.assign(download, { downloadListNew: [], isLoaded: false })
  }

  return { DOWN_INIT, START, DOSWN_STATUS, DELETE_DOWN, DELETE_BATH, deleteRows, DELETE_DOWN_BATH, DOWN_DESTORY, refill, forget, heedNetwork }
}
