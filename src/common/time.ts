/** Local date and time, the date first; the data server reads this form. */
export function time3(milliseconds = Date.now()): string {
  const zone = new Date(milliseconds).getTimezoneOffset() * 60_000
  return new Date(milliseconds - zone).toISOString().slice(0, 19).replace('T', ' ')
}

/** The day that daily counters and flags belong to. */
export function today(): string {
  return time3().split(' ')[0]!
}
