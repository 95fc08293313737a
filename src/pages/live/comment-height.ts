/** What a comment takes up on average, in px. */
export const heightOf = (isBrief?: boolean) => isBrief ? 26 : 76
