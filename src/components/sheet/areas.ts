import { shallowRef } from 'vue'
import { server } from '@/common/server'

/** A province, a city or a county. */
export interface Place { value: number | string, label: string, children?: Place[] }

/** The provinces with their cities and counties. */
export const areaList = shallowRef<Place[]>([])

/** Asks for the list, unless it is here. */
export async function zudArea() {
  if (areaList.value.length)
    return
  const [country] = await server.zudArea()
  areaList.value = country?.children?.[0]?.children ?? []
}

/** The province, the city and the county with these names, as far as the list has them. */
export function findPlaces(names: string[]): (Place | undefined)[] {
  let places: Place[] | undefined = areaList.value
  return names.map((name) => {
    const place: Place | undefined = places?.find(({ label }) => label === name)
    places = place?.children
    return place
  })
}
