import dayjs from 'dayjs'

/** Local date and time, the date first; the data server reads this form. */
export function time3(milliseconds = Date.now()): string {
  return dayjs(milliseconds).format('YYYY-MM-DD HH:mm:ss')
}

/** The day that daily counters and flags belong to. */
export function today(): string {
  return time3().split(' ')[0]!
}
