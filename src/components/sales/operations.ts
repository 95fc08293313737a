import type { PayMethod } from './pay-popup.vue'
import type { DeliveryAddress } from '@/common/address'
import type { Id } from '@/common/contents'
import type { Coupon, OrderQuote, YearCardPrice } from '@/common/order'

/** An order for anything that the course server sells. Each kind of goods has its own fields. */
interface OrderRequest {
  courseId: Id
  token: string
  device: string
  payType: number
  productType: number
  couponId?: Id
  amount?: number
  isForGiving?: number
  secretKey?: string
  thirdPartyTag?: string
  addressId?: Id
  yearCardCourseId?: Id | null
  roleType?: number
  title?: string
  giftName?: string
  /** The code of the former student who has recommended the school, and the name for the certificate. */
  recommenderStudentNo?: string
  userName?: string
  /** The coins to fill the purse with, and the App Store's receipt for them. */
  productId?: Id
  receiptData?: string
  applePayFlag?: number
}

/** Several courses that are sold as one. */
export interface Bundle {
  courseId: Id
  title: string
  coursePrice: number
  courseNameList: { courseName: string }[] | null
  giftNameList: { giftName: string }[] | null
}

interface PayTypeQuestion { courseId: Id, token: string, device: string, productType: Id, isObject?: Id, activityId?: Id }

declare module '@/common/server' {
  interface Operations {
    packageCoursePrePay: [{ courseId?: Id, token: string }, Bundle]
    preCreateOrderV3: [{ token: string, courseId: Id, payPrice: number }, OrderQuote]
    getCoursePayCouponList: [{ token: string, courseId: Id, payAmount?: Id }, Coupon[] | null]
    /** `roleType` 2 asks for the card on trial. */
    getYearCardVipPrice: [{ token: string, roleType?: number }, YearCardPrice | null]
    /** The ways to pay on a course's sales page. */
    getPayTypeListV2: [{ token: string, courseId: Id, device: string }, PayMethod[]]
    /** The ways to pay for everything else that is sold. */
    getPayTypeList: [PayTypeQuestion, PayMethod[]]
    /** Gives the order's number. */
    createOrderV2: [OrderRequest, string]
    selectUserAddressList: [{ token: string }, DeliveryAddress[] | null]
    AddUserAddress: [Omit<DeliveryAddress, 'id'> & { token: string }, DeliveryAddress | null]
    updateUserAddress: [DeliveryAddress & { token: string }, unknown]
  }
}
