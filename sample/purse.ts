import type { Endpoints, Learner } from './server.ts'
import { difference } from '../src/common/price.ts'
import { Refusal } from './server.ts'

/** The purse is filled with these. On iPhones, part of the price goes to the App Store. */
const packs = [12, 30, 68, 128, 698, 298].map((real, index) => ({
  currencyId: index + 1,
  real,
  virtual: Math.floor(real * 0.7),
  productId: `coins.${real}`,
}))

/** What iPhones and other phones have is not for use on the other. */
const pursesOf = (learner: Learner): Record<string, number> => learner.purses ??= { ios: 100, android: 100 }

export const purseOf = (learner: Learner, device: string) => pursesOf(learner)[device] ?? 0

export function takeFromPurse(learner: Learner, device: string, amount: number) {
  pursesOf(learner)[device] = difference(purseOf(learner, device), amount)
}

export function findPack(id: unknown) {
  const pack = packs.find(({ currencyId, productId }) => [String(currencyId), productId].includes(String(id)))
  if (!pack)
    throw new Refusal(1001, '没有这个充值金额')
  return pack
}

export function fillPurse(learner: Learner, device: string, coins: number) {
  takeFromPurse(learner, device, -coins)
}

interface Receipt { receiptData: string, productId: string, device: string }

/** Credits what was bought in the App Store, each receipt once. Some payments are not known there until they are asked for again. */
export function acceptReceipt({ receiptData, productId, device }: Receipt, learner: Learner) {
  const receipts: Record<string, 'seen' | 'credited'> = learner.receipts ??= {}
  if (receipts[receiptData] === 'credited')
    return
  const isLate = receiptData.startsWith('late') && !receipts[receiptData]
  receipts[receiptData] = isLate ? 'seen' : 'credited'
  if (isLate)
    throw new Refusal(609, '苹果还没有确认这笔付款，确认后会自动到账')
  fillPurse(learner, device, findPack(productId).virtual)
}

export default {
  '/api/personCenter/getVirtualCurrencyList': ({ token, device }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    return { account: purseOf(learner, device), list: packs }
  },
  '/api/course/pay/applyPaySwitch': (_, __, wish) => ({ value: wish === 'forced' ? 1 : 0 }),
  '/api/course/pay/createOrder': (order, learner) => acceptReceipt(order, learner),
} satisfies Endpoints
