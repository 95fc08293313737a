/** Formats a number of bytes. Further decimals are cut off, not rounded. */
export function sizeText(bytes: number): string {
  if (bytes < 1024)
    return `${bytes}B`
  const [unit, name] = bytes < 1024 ** 2 ? [1024, 'KB'] : [1024 ** 2, 'M']
  return `${Math.floor(bytes * 100 / unit) / 100}${name}`
}

/** What downloads take: rounded, and in the largest unit of which they fill a tenth. */
export function spaceText(bytes: number): string {
  const power = [1, 2, 3].filter(power => bytes >= 1024 ** power / 10).length
  const number = Math.round(bytes * 100 / 1024 ** power) / 100
  return `${number.toFixed(2).replace('.00', '')}${['B', 'KB', 'MB', 'GB'][power]}`
}
