import type { LegacyDownload } from '@/store'
import type { DownInfo } from '@/store/downloads'
import { download, status } from '@/store/downloads'

/** Where a download stands, as lists know it. */
export type Progress = Pick<DownInfo, 'status' | 'percent'> & { reason?: string }

export const isRunning = (row: Progress, isBusy = download.isDownLoading) => row.status === status.running && isBusy

const oldStates: Partial<Record<number, Progress['status']>> = { 2: status.running, 3: status.failed }
/** Where a download stands that the older pages keep. */
export function toProgress({ status: isDone, state = 0, progress = 0 }: LegacyDownload): Progress {
  return isDone ? { status: status.finished, percent: 100 } : { status: oldStates[state] ?? status.waiting, percent: progress }
}

/** What learners read about a download. What ran when the queue came to rest waits. */
export function stateOf(row: Progress, isBusy?: boolean): string {
  if (isRunning(row, isBusy))
    return '正在下载'
  return {
    [status.waiting]: '等待下载',
    [status.running]: '等待下载',
    [status.failed]: '下载失败',
    [status.paused]: '暂停下载',
    [status.finished]: '下载完成',
  }[row.status] ?? ''
}
