import { isSame } from './contents'

/** A postal address from the learner's address book. */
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
  /** 1 is the learner's default address. */
  isDefault: number
}

export function writeAddress({ province, city, county, addr }: Pick<DeliveryAddress, 'province' | 'city' | 'county' | 'addr'>): string {
  return [province, city, county, addr].join('')
}

/** The chosen address as it is in the address book now. If it was deleted, the first one, or what else is to take its place. */
export function findChosen(book: DeliveryAddress[], chosen: DeliveryAddress | null, instead: DeliveryAddress | null = book[0] ?? null): DeliveryAddress | null {
  return book.find(({ id }) => isSame(id, chosen?.id)) ?? instead
}
