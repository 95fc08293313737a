import type { DownloadTable } from './sqlite'
import type { DownInfo, NewDownload } from './types'
import { isSame } from '@/common/contents'
import { download } from './state'
import { status } from './types'

interface World {
  table: DownloadTable
  userId: () => string
  changed: () => void
}

/** The learner's rows, the same in memory as in the table. */
export function createRows({ table, userId, changed }: World) {
  function find(row: Pick<NewDownload, 'courseId' | 'videoAudioId' | 'type'> & { id?: number }) {
    return download.downloadListNew.find(other => row.id
      ? other.id === row.id
      : isSame(other.courseId, row.courseId ?? '') && isSame(other.videoAudioId, row.videoAudioId ?? '') && other.type === row.type)
  }

  /** Rows that are known stay the same objects. The one that is on its way knows best where it stands. */
  async function read(running?: DownInfo) {
    const owner = userId()
    const before = new Map(download.downloadListNew.map(({ id, status }) => [id, status]))
    const rows = await table.selectDownInfo({ userId: owner })
    if (owner !== userId())
      return
    const known = new Map(download.downloadListNew.map(row => [row.id, row]))
    download.downloadListNew = rows.map((row) => {
      const old = known.get(row.id)
      // a tap may have changed it meanwhile
      if (!old || old === running || old.status !== before.get(row.id))
        return old ?? row
      return old.status === row.status && old.percent === row.percent ? old : Object.assign(old, row)
    })
  }

  const save = (row: DownInfo) => table.updateDownInfoStatus(row).catch(error => console.error('download not written', error))

  /** `reason` says why it has failed. */
  async function write(row: DownInfo, state: DownInfo['status'], reason?: string) {
    const isFinished = state === status.finished
    Object.assign(row, { reason, status: state, isDown: isFinished ? 1 : 0 }, isFinished && { percent: 100 })
    await save(row)
    changed()
  }

  return { find, read, save, write }
}

export type Rows = ReturnType<typeof createRows>
