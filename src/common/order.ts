import { aes_decrypt } from './cipher'
import { difference } from './price'

/** What a sales page sells: the course alone, or the year card, which opens many courses. */
export type SaleOption = 'course' | 'year'

/** The fields of a course that buying it needs. */
export interface CourseForSale {
  courseId: number | string
  /** Set when the year card opens this course. */
  yearCardCourseId?: number | string | null
  title: string
  /** The cover. */
  audioImg: string
  payPrice: number
  /** 0 if coupons cannot be used. */
  useCoupon?: number
  hasCourseBuyoutRight?: unknown
  hasYearCardVipRight?: unknown
  /** Why the learner already has access to the course. */
  courseRightSource?: string | null
}

/** The current price from the server. */
export interface OrderQuote {
  coursePrice: number
  vipCoursePrice: number
  isGift?: number
  giftName?: string
  couponListDisplay?: number
}

export interface YearCardPrice { id?: number | string, price?: number | null, isGift?: number, giftName?: string }

export interface Coupon {
  /** The id of this coupon; the learner may have several with the same `couponId`. */
  uniqKey: string
  couponId: number | string
  /** 1 needs a purchase of at least `cond`. */
  type: number
  amount: number
  cond: number
  couponName: string
  endTime: string
}

export interface ChosenCoupon { couponId: number | string, uniqKey: string, couponMoney: number }

export const noCoupon: Readonly<ChosenCoupon> = { couponId: '', uniqKey: '', couponMoney: 0 }

/** Everything that determines the price. */
export interface Sale {
  course: CourseForSale
  quote: OrderQuote
  yearCard: YearCardPrice
  coupon: ChosenCoupon
  isMember: boolean
}

/** The order as it is passed to the confirm-order page, which adds the address. */
export interface ConfirmOrderDraft {
  courseId: number | string
  productType: ProductType
  amount: number
  couponId?: number | string
  isForGiving?: number
  thirdPartyTag?: string
  yearCardCourseId?: number | string | null
  title?: string
  photo?: string
  giftName?: string
  giftNameList?: { giftName: string }[]
}

declare module '@/platform/pages' {
  interface PageData {
    /** What the learner is about to order from this page. */
    order?: ConfirmOrderDraft
  }
}

export const productTypes = { course: 1, recharge: 2, bundle: 12, schoolPlace: 13, yearCardCourse: 15, yearCard: 16 } as const
export type ProductType = typeof productTypes[keyof typeof productTypes]

/** The price of the course before coupons. Members pay the member price, except for courses that the year card opens. */
export function priceOf({ course, quote, isMember }: Pick<Sale, 'course' | 'quote' | 'isMember'>): number {
  return isMember && !course.yearCardCourseId ? quote.vipCoursePrice : quote.coursePrice
}

/** Whether the year card is offered as well. */
export function offersYearCard({ course, yearCard }: Pick<Sale, 'course' | 'yearCard'>): boolean {
  return Boolean(course.yearCardCourseId) && !course.hasYearCardVipRight && yearCard.price != null
}

/** The order for the chosen option, as the server expects it. */
export function toOrder(option: SaleOption, sale: Sale) {
  const { course: { courseId }, yearCard, coupon } = sale
  return option === 'year'
    ? { courseId, productType: productTypes.yearCard, roleType: 1, couponId: '', amount: yearCard.price!, isForGiving: 0, title: '年卡', giftName: yearCard.giftName }
    : { courseId, productType: productTypes.course, couponId: coupon.couponId, amount: difference(priceOf(sale), coupon.couponMoney), isForGiving: 0 }
}

/** The order as the confirm-order page takes it, when a gift has to be sent. */
export function toDraft(option: SaleOption, sale: Sale): ConfirmOrderDraft {
  const { course, quote } = sale
  const { roleType, ...order } = toOrder(option, sale)
  return option === 'year'
    ? { ...order, yearCardCourseId: course.yearCardCourseId }
    : { ...order, productType: course.yearCardCourseId ? productTypes.yearCardCourse : productTypes.course, title: course.title, giftName: quote.giftName }
}

/** What is ordered on the confirm-order page. Other goods have pages of their own. */
const confirmed = [productTypes.course, productTypes.bundle, productTypes.yearCardCourse, productTypes.yearCard]

/** Reads the order from a page's query, enciphered or plain. Undefined if it is invalid. Links can be forged: it proves nothing. */
export function readDraft(text = ''): ConfirmOrderDraft | undefined {
  for (const json of [text, aes_decrypt(text)]) {
    try {
      const draft = JSON.parse(json!)
      const amount = Number.parseFloat(draft.amount)
      const productType = confirmed.find(type => type === Number(draft.productType))
      if (amount >= 0 && productType && draft.courseId !== undefined)
        return { ...draft, amount, productType, giftNameList: Array.isArray(draft.giftNameList) ? draft.giftNameList.filter(Boolean) : [] }
    }
    catch {}
  }
}
