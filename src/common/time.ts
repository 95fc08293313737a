/** Local date and time as the data server reads it, the date first. */
export function time3(milliseconds = Date.now()): string {
  const zone = new Date(milliseconds).getTimezoneOffset() * 60_000
  return new Date(milliseconds - zone).toISOString().slice(0, 19).replace('T', ' ')
}

/** Today's date, by which daily counters and flags are kept. */
export function today(): string {
  return time3().split(' ')[0]!
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** A position or length as hours, minutes and seconds. */
export function timeText(seconds: number): string {
  const whole = Math.trunc(seconds)
  return [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60].map(twoDigits).join(':')
}

/** The same, without hours when there are none. */
export function countdownText(seconds: number): string {
  return timeText(seconds).replace(/^00:/, '')
}
