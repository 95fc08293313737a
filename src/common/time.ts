/** Local date and time as the data server reads it, the date first. */
export function time3(milliseconds = Date.now()): string {
  const zone = new Date(milliseconds).getTimezoneOffset() * 60_000
  return new Date(milliseconds - zone).toISOString().slice(0, 19).replace('T', ' ')
}

/** Today's date, by which daily counters and flags are kept. */
export function today(): string {
  return time3().split(' ')[0]!
}
