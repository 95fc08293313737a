/** Formats a number of bytes. Further decimals are cut off, not rounded. */
export function sizeText(bytes: number): string {
  if (bytes < 1024)
    return `${bytes}B`
  const [unit, name] = bytes < 1024 ** 2 ? [1024, 'KB'] : [1024 ** 2, 'M']
  return `${Math.floor(bytes * 100 / unit) / 100}${name}`
}
