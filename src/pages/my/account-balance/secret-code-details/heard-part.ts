/** How much of a sound was heard, in whole percent: what is all but over is over. A length of 0 is not known yet. */
export function heardPart(position: number, length: number): number {
  if (!length)
    return 0
  const percent = Math.floor(Math.round(position / length * 10_000) / 100)
  return percent >= 99 ? 100 : percent
}
