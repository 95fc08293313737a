import { shallowRef } from 'vue'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'

/** A province, a city or a county. */
export interface Region { value: number | string, label: string, children?: Region[] }

/** The provinces with their cities and counties. */
export const areaList = shallowRef<Region[]>([])

/** Asks for the list, unless it is here. */
export async function zudArea() {
  if (areaList.value.length)
    return
  const [country] = listOf(await server.zudArea())
  areaList.value = country?.children?.[0]?.children ?? []
}

/** The province, the city and the county with these names, as far as the list has them. */
export function findRegions(names: string[]): (Region | undefined)[] {
  let regions: Region[] | undefined = areaList.value
  return names.map((name) => {
    const region: Region | undefined = regions?.find(({ label }) => label === name)
    regions = region?.children
    return region
  })
}
