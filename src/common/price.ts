// Servers give prices in yuan. What is counted is cents, which fractions of a yuan only come close to.
const toCents = (yuan: number) => Math.round(yuan * 100)

/** What is left to pay of a price, never less than nothing. */
export function difference(price: number, off: number): number {
  return Math.max(0, toCents(price) - toCents(off)) / 100
}

/** A price as it is read: no more digits than it needs. */
export function writePrice(yuan: number | string | null | undefined): string {
  return yuan === '' || yuan == null || Number.isNaN(Number(yuan)) ? '' : String(toCents(Number(yuan)) / 100)
}
