/** Where a parcel goes, as the address book keeps it. */
export interface DeliveryAddress {
  id: number | string
  name: string
  phone: string
  provinceId: string
  province: string
  cityId: string
  city: string
  countyId: string
  county: string
  /** Street and number. */
  addr: string
  /** 1 is the learner's usual address. */
  isDefault: number
}

export function writeAddress({ province, city, county, addr }: DeliveryAddress): string {
  return province + city + county + addr
}

/** The chosen address as it stands in the book now. When it is gone, the first one takes its place. */
export function findChosen(book: DeliveryAddress[], chosen: DeliveryAddress | null): DeliveryAddress | null {
  return book.find(({ id }) => id === chosen?.id) ?? book[0] ?? null
}
