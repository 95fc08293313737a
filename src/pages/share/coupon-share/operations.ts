import type { GivenCoupon } from './coupon-share.vue'

declare module '@/common/server' {
  interface Operations {
    userCouponGift: [{ uniqKey: string }, GivenCoupon]
    receiveCoupon: [{ uniqKey: string, phone: string, code: string }, unknown]
  }
}
