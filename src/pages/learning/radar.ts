const round = (length: number) => Math.round(length * 10) / 10 || 0

/** Where values between 0 and 1 lie on axes that begin at the top and go round; what is larger ends at the edge. */
export function cornersOf(values: number[], radius: number): [x: number, y: number][] {
  return values.map((value, index) => {
    const angle = 2 * Math.PI * index / values.length
    const length = radius * Math.min(1, Math.max(0, value || 0))
    return [round(length * Math.sin(angle)), round(-length * Math.cos(angle))]
  })
}
