// Servers send prices in yuan. Calculate in cents, because fractions of a yuan are not exact.
const toCents = (yuan: number) => Math.round(yuan * 100)

/** The price after a deduction, at least 0. */
export function difference(price: number, off: number): number {
  return Math.max(0, toCents(price) - toCents(off)) / 100
}

/** Formats a price without unnecessary decimals. */
export function writePrice(yuan: number | string | null | undefined): string {
  return yuan === '' || yuan == null || Number.isNaN(Number(yuan)) ? '' : String(toCents(Number(yuan)) / 100)
}
