import type { DeliveryAddress } from '@/common/address'
import { isSame } from '@/common/contents'
import { mergeEdits } from '@/common/merge-edits'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'

type Fields = Omit<DeliveryAddress, 'id'>

/** A street lies in its area. */
const together = [['addr', 'provinceId', 'province', 'cityId', 'city', 'countyId', 'county']] as const

/** Changes an address, and gives it as it is stored then. Undefined when it was deleted on another phone. */
export async function changeAddress(id: DeliveryAddress['id'], loaded: Partial<Fields>, edited: Fields, token: string): Promise<DeliveryAddress | undefined> {
  const stored = listOf(await server.selectUserAddressList({ token })).find(address => isSame(address.id, id))
  if (!stored)
    return
  const changed = { ...mergeEdits({ loaded, edited, stored }, together), id }
  await server.updateUserAddress({ ...changed, token })
  return changed
}
