export interface DayRead {
  /** In minutes. */
  totalReadTime: number
  /** Names the day. */
  weekendTime: string
  /** One of "一" to "日". */
  weekendDay: string
}

/** The day with most reading, the first of several. Nobody has read when there is none. */
export function longestDay(days: readonly DayRead[]): DayRead | undefined {
  const most = Math.max(0, ...days.map(({ totalReadTime }) => totalReadTime))
  return most ? days.find(({ totalReadTime }) => totalReadTime === most) : undefined
}
