import type { DeliveryAddress } from '@/common/address'
import { writeAddress } from '@/common/address'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'

type NewAddress = Omit<DeliveryAddress, 'id'>

/** Settles with the last address that was sent, maybe from a form that is closed by now. */
let lastSent: Promise<unknown> = Promise.resolve()

/** Stores an address once, however often it is sent: the next one waits until it can be seen whether the last one has arrived. */
export function addAddress(address: NewAddress, token: string): Promise<DeliveryAddress | undefined> {
  const sent = lastSent.then(() => addOnce(address, token))
  lastSent = sent.catch(() => {})
  return sent
}

async function addOnce(address: NewAddress, token: string) {
  const saved = await findSaved(address, token)
  // a server may say only that it has stored the address
  if (!saved)
    return await server.AddUserAddress({ ...address, token }) || findSaved(address, token)
  if (address.isDefault !== 1 || saved.isDefault === 1)
    return saved
  const changed = { ...address, id: saved.id }
  await server.updateUserAddress({ ...changed, token })
  return changed
}

/** An earlier attempt may have reached the server, and only its reply was lost. */
async function findSaved(address: NewAddress, token: string) {
  const book = listOf(await server.selectUserAddressList({ token }))
  return book.find(saved => saved.name === address.name && saved.phone === address.phone && writeAddress(saved) === writeAddress(address))
}
