import type { CourseForSale } from '@/common/order'
import { MD5 } from 'crypto-es'
import dayjs from 'dayjs'
import { reactive } from 'vue'
import { goodsOf, productTypes } from '@/common/order'
import { server } from '@/common/server'
import { toast } from '@/platform/dialogs'
import { requestTimeout } from '@/platform/http'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '.'

/** How the learner's latest purchase of something went. Kept for an hour, so that a reload does not forget it. */
interface Purchase {
  /** `open` while it is under way; `lost` when no reply came, so that it may be paid or not. */
  state: 'open' | 'lost' | 'paid'
  time: number
  orderNo?: string
}

type Purchases = Record<string, Purchase>

/** Whose order it is. Another learner may have signed in by the time it is answered. */
export const buyer = () => ({ token: store.token, userId: store.userBaseInfo && store.userBaseInfo.userId })
export type Buyer = ReturnType<typeof buyer>

const startTime = Date.now()
const known: Record<string, Purchases> = reactive({})
const place = ({ userId } = buyer()) => `purchases-${userId}`
const read = (of = buyer()) => getStorage<Purchases>(place(of)) ?? {}
const isRecent = ({ time }: Purchase) => Date.now() - time < 3_600_000

/** Without a `state`, nothing was bought. */
export function notePurchase(goods: string, state?: Purchase['state'], orderNo?: string, by = buyer()) {
  const { [goods]: _, ...others } = read(by)
  const purchases = Object.fromEntries(Object.entries(others).filter(([, purchase]) => isRecent(purchase)))
  if (state)
    purchases[goods] = { state, time: Date.now(), orderNo }
  known[place(by)] = purchases
  setStorage(place(by), purchases)
}

export function lastPurchase(goods: string, by = buyer()): Purchase | undefined {
  const purchase = (known[place(by)] ?? read(by))[goods]
  return purchase && isRecent(purchase) ? purchase : undefined
}

/** The learner has just paid for the course, or for the year card that opens it, whatever the server says by now. */
export function isJustBought({ courseId, yearCardCourseId }: Pick<CourseForSale, 'courseId' | 'yearCardCourseId'>): boolean {
  const isPaid = (productType: number) => lastPurchase(goodsOf({ productType, courseId }))?.state === 'paid'
  return isPaid(productTypes.course) || (Boolean(yearCardCourseId) && isPaid(productTypes.yearCard))
}

/**
 * Deals with an order that was under way when the app was closed or reloaded, or is in another window. False while the
 * server may still be working on it: then nothing else can be bought.
 */
export async function settlePurchases(): Promise<boolean> {
  for (const [goods, { state, time, orderNo }] of Object.entries(read())) {
    // a reload ends requests, which may still have been noted as lost
    if (state === 'paid' || (state === 'lost' && !orderNo && time > startTime))
      continue
    if (!orderNo && Date.now() - time < requestTimeout) {
      toast('上一笔订单还在处理，请稍后再试')
      return false
    }
    // an order that could not be cancelled keeps its coupon, so that is tried again
    const isCancelled = Boolean(orderNo) && await cancelOrder(orderNo!)
    notePurchase(goods, 'lost', isCancelled ? undefined : orderNo)
  }
  return true
}

/** Cancels an order that was not paid. False when it still stands: the server keeps one that was paid. */
export async function cancelOrder(orderNo: string, token = store.token): Promise<boolean> {
  const curTime = dayjs().format('YYYYMMDDHHmmss')
  const sign = MD5(orderNo + curTime + store.vuex_sign).toString()
  return server.cancelOrder({ token, orderNo, sign, curTime }, { isDirect: true, says: 'nothing' }).then(() => true, (error) => {
    console.warn('order not cancelled', error.message)
    return false
  })
}
