/** Cuts a list into parts of this size. */
export function inParts<Item>(list: readonly Item[], size: number): Item[][] {
  return Array.from({ length: Math.ceil(list.length / size) }, (_, index) => list.slice(index * size, (index + 1) * size))
}

/** What a comment takes up on average, in px. */
export const heightOf = (isBrief?: boolean) => isBrief ? 26 : 76
