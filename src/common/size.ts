/** A number of bytes as the learner reads it. What two decimals do not hold is cut, not rounded. */
export function sizeText(bytes: number): string {
  if (bytes < 1024)
    return `${bytes}B`
  const [unit, name] = bytes < 1024 ** 2 ? [1024, 'KB'] : [1024 ** 2, 'M']
  return `${Math.floor(bytes * 100 / unit) / 100}${name}`
}
