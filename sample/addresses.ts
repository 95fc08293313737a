import type { Endpoints, Learner } from './server.ts'
import { Refusal } from './server.ts'

interface Address { id: number, isDefault: number, [field: string]: unknown }

/** Two addresses may be added within one millisecond. */
let lastId = Date.now()

function addressesOf(learner: Learner): Address[] {
  if (!learner.token)
    throw new Refusal(100, '请先登录')
  return learner.addresses ??= []
}

/** There is one default address; it comes first. Who has a single address needn't choose it. */
function keep(learner: Learner, given: Address) {
  const others = addressesOf(learner).filter(({ id }) => id !== given.id)
  const address = others.length ? given : { ...given, isDefault: 1 }
  learner.addresses = address.isDefault ? [address, ...others.map(other => ({ ...other, isDefault: 0 }))] : [...others, address]
  return address
}

export default {
  '/api/userAddress/selectUserAddressList': (_, learner) => addressesOf(learner),
  '/api/userAddress/AddUserAddress': ({ token, deviceType, ...address }, learner) => keep(learner, { ...address, id: ++lastId }),
  '/api/userAddress/updateUserAddress': ({ token, deviceType, ...address }, learner) => keep(learner, address),
  '/api/userAddress/deleteUserAddress': ({ id }, learner) => {
    learner.addresses = addressesOf(learner).filter(address => address.id !== Number(id))
  },
} satisfies Endpoints
