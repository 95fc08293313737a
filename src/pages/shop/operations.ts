import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'

/** A product in the mall's list. */
interface ListedProduct { id: Id, listPics: string, title: string, coinNum: Id, unitPrice: Id }

export interface ProductInfo {
  id: Id
  /** 1 goods, 2 a course, 5 what members of the 秘典 library have anyway. */
  type: number
  /** What it is paid with, as `PriceText` tells. */
  paymentType: number
  /** 1 when the learner's coins do not cover it. */
  flag?: number
  /** How many there are, and how many are left; -1 is no limit. */
  limitNum: number
  residualLimitNum?: number
  price?: Id
  coinNum?: Id
  /** In tenths. Empty when members pay the same as others. */
  discount?: Id | null
  vipPrice?: Id
  vipCoinNum?: Id
  /** What it cost before. */
  priceOrigin?: Id | null
  numSale?: Id
  title: string
  /** The learner's coins, and the yuan that they can pay. */
  totalCoinNum?: Id
  offsetMoney?: Id
  /** Addresses of pictures, with commas between them. */
  infoPics?: string | null
  listProductInfo?: { title?: string, content: string }[] | null
}

declare module '@/common/server' {
  interface Operations {
    selectProductPage: [{ token: string, pageNo: number, pageSize: number }, PageReply<ListedProduct>]
    getProductInfoNew: [{ token: string, productId: Id }, ProductInfo]
    deleteUserAddress: [{ token: string, id: Id }, unknown]
  }
}
