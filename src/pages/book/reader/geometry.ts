/** The column in which a page's text is set, in px. */
export interface Geometry {
  width: number
  /** Always whole lines. */
  height: number
  /** From one line to the next. */
  step: number
  fontSize: number
}

/** What is free at both sides of a text. */
export const margin = 20

interface Room {
  width: number
  height: number
  fontSize: number
  /** As a factor of the font size. */
  lineHeight: number
  /** How many of the screen's dots make a px. */
  pixelRatio: number
}

/** Fits lines into the room for a text. Lines begin on the screen's dots, so that none looks thinner than its neighbours. */
export function fitLines({ width, height, fontSize, lineHeight, pixelRatio }: Room): Geometry {
  const step = Math.floor(fontSize * lineHeight * pixelRatio) / pixelRatio
  // the space below the last line may reach into the margin
  const lines = Math.floor((height + Math.floor((step - fontSize) / 2)) / step)
  return { width: width - 2 * margin, height: Math.max(1, lines) * step, step, fontSize }
}

export const isSameGeometry = (one: Geometry, other: Geometry) => JSON.stringify(one) === JSON.stringify(other)

/** For the elements in which a page's text stands. */
export function styleOf({ width, height, step, fontSize }: Geometry) {
  return {
    '--page-width': `${width}px`,
    '--page-height': `${height}px`,
    '--step': `${step}px`,
    '--font-size': `${fontSize}px`,
    '--page-margin': `${margin}px`,
  }
}
