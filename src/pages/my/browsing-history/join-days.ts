import type { Id } from '@/common/contents'
import { listOf } from '@/common/reply'

export interface ViewedItem {
  /** 0 is an article, anything else an entry of the 秘典. */
  flag: number
  id: Id
  title: string
  photo?: string | null
}

interface ViewedTime { viewTime: string, viewDate: string, listBrowseRecord: ViewedItem[] }
export interface ViewedDay { viewDate: string, listTime: ViewedTime[] }

/** The server's pages cut through days, and through what was read at one time. Here both are whole again. */
export function joinDays(days: ViewedDay[]): ViewedDay[] {
  const whole: ViewedDay[] = []
  for (const { viewDate, listTime } of days) {
    if (whole.at(-1)?.viewDate !== viewDate)
      whole.push({ viewDate, listTime: [] })
    const times = whole.at(-1)!.listTime
    for (const time of listOf(listTime)) {
      const last = times.at(-1)
      if (last?.viewTime === time.viewTime)
        last.listBrowseRecord.push(...listOf(time.listBrowseRecord))
      else
        times.push({ ...time, listBrowseRecord: listOf(time.listBrowseRecord) })
    }
  }
  return whole
}
