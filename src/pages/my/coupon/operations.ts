import type { OwnCoupon } from './coupon-item.vue'
import type { PageReply } from '@/common/reply'

declare module '@/common/server' {
  interface Operations {
    /** Without a page, only its total is of use. */
    getUserCouponList: [{ token: string, pageNo?: number, pageSize?: number, status?: number }, PageReply<OwnCoupon>]
  }
}
