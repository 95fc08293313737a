import type { DeliveryAddress } from '@/common/address'
import type { Id } from '@/common/contents'

/** A product of the mall, as this learner can buy it now. */
export interface ProductPurchase {
  id: Id
  /** 1 goods, which need an address. */
  type: number
  /** The course that it opens. */
  sourceid?: Id | null
  title: string
  picS: string
  /** The learner's default address. */
  userAddr?: DeliveryAddress | null
  /** How many each learner may buy, and how many more this one; -1 is no limit. */
  limitPurchase: number
  residualLimitPurchase: number
  /** The prices of one piece, in yuan and in coins. */
  price: number
  vipPrice: number
  coinNum: number
  vipCoinNum: number
  /** Money, coins, or both, as `PriceText` tells. */
  paymentType: number
  /** The coins that the learner has. */
  totalCoinNum: number
  isVip?: number
  isSecretVip?: number
}

export interface Amounts {
  /** The money that is due, in yuan. */
  totalPrice: number
  /** The coins that are spent, and the yuan that they pay. */
  totalCoin: number
  totalCoinPrice: number
}

export const nothing: Readonly<Amounts> = { totalPrice: 0, totalCoin: 0, totalCoinPrice: 0 }

/** The price of one piece. Either membership has the members' price. */
export function unitOf({ isVip, isSecretVip, price, vipPrice, coinNum, vipCoinNum }: ProductPurchase) {
  const isMember = isVip === 1 || isSecretVip === 1
  return isMember ? { isMember, price: vipPrice, coinNum: vipCoinNum } : { isMember, price, coinNum }
}

/** What has no price isn't sold, nor is it free. */
export function hasPrice(purchase: ProductPurchase) {
  const { price, coinNum } = unitOf(purchase)
  const { paymentType } = purchase
  return (paymentType === 2 || price != null) && (![2, 3].includes(paymentType) || coinNum != null)
}

/**
 * The price of so many pieces. With `isActive`, coins pay as much of the money as there are; without, their number stays as
 * it was `before`, if there was one, for a learner who turns them on again.
 */
export function calculate(purchase: ProductPurchase, num: number, isActive: boolean, before: Amounts): Amounts {
  const { price, coinNum } = unitOf(purchase)
  const cents = Math.round(100 * price * num)
  const coins = Math.round(100 * coinNum * num) / 100
  switch (purchase.paymentType) {
    case 1: {
      const totalCoin = isActive || before === nothing ? Math.min(purchase.totalCoinNum, cents) : before.totalCoin
      return { totalPrice: Math.round(cents - (isActive ? totalCoin : 0)) / 100, totalCoin, totalCoinPrice: totalCoin / 100 }
    }
    case 2: return { ...nothing, totalCoin: coins }
    case 3: return { ...nothing, totalPrice: cents / 100, totalCoin: coins }
    default: return { ...nothing, totalPrice: cents / 100 }
  }
}
