/** Local date and time as the data server reads it, the date first. */
export function time3(milliseconds = Date.now()): string {
  const zone = new Date(milliseconds).getTimezoneOffset() * 60_000
  return new Date(milliseconds - zone).toISOString().slice(0, 19).replace('T', ' ')
}

/** Today's date, by which daily counters and flags are kept. */
export function today(): string {
  return time3().split(' ')[0]!
}

/** Local date and time in digits alone, YYYYMMDDHHmmss, as the course server reads it in signed requests. */
export function timeDigits(milliseconds = Date.now()): string {
  return time3(milliseconds).replace(/\D/g, '')
}

/** Local hours and minutes. */
export function clockText(milliseconds = Date.now()): string {
  return new Date(milliseconds).toTimeString().slice(0, 5)
}

/** The moment that a server's date and time name, in milliseconds; NaN when they name none. */
export function readTime(text?: string | null): number {
  // phones read only this form alike, and a date alone as midnight in London
  const written = (text ?? '').replace(/^(\d+)[/.](\d+)[/.]/, '$1-$2-').replace(' ', 'T')
  return new Date(written.includes('T') ? written : `${written}T00:00`).getTime()
}

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** A position or length as hours, minutes and seconds. */
export function timeText(seconds: number): string {
  const whole = Math.trunc(seconds)
  return [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60].map(twoDigits).join(':')
}

/** A position or length as minutes and seconds, with hours only when there are any. */
export function countdownText(seconds: number): string {
  return timeText(seconds).replace(/^00:/, '')
}
