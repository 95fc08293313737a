import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'

/** Something that earns coins. */
export interface CoinTask {
  getType: string
  taskName: string
  icon?: string
  explain?: string
  /** What it gives each time; -1 is the amount that was paid. */
  coinNum: number
  /** How often it can be done, each day where it is a task of the day; -1 is without end. */
  num: number
}

export interface OwnCoinTask extends CoinTask {
  taskFinishCount: number
  /** 1 when there is nothing left to do. */
  isFinish: number
}

/** A product of the mall, with its members' price where there is a `discount`. */
export interface CoinProduct {
  id: Id
  listPics: string
  title: string
  paymentType: number
  price?: Id
  coinNum?: Id
  discount?: Id | null
  vipPrice?: Id
  vipCoinNum?: Id
  priceOrigin?: Id | null
}

/** Coins that came or went. */
export interface CoinRecord {
  title: string
  beginTime?: string
  endTime?: string
  num: number
  /** How many had not been spent when they expired. */
  leftNum?: number
  /** 0 is the bean of earlier days. */
  coinType: number
}

interface OfLearner { token: string }
interface Paged extends OfLearner { pageNo: number, pageSize: number }

declare module '@/common/server' {
  interface Operations {
    getUserCoinNew: [OfLearner, { coinNum: number, aboutExpireNum?: number }]
    getDayTaskList: [OfLearner, OwnCoinTask[] | null]
    getSpecialTask: [OfLearner, OwnCoinTask[] | null]
    getAllTask: [OfLearner, { one?: CoinTask[], day?: CoinTask[], special?: CoinTask[] }]
    selectNewProductPage: [Paged, PageReply<CoinProduct>]
    getUserCoinDetailPage: [Paged & { flag: number }, PageReply<CoinRecord>]
  }
}
