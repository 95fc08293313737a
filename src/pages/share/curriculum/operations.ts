import type { GivenThing } from './curriculum-share.vue'
import type { Id } from '@/common/contents'

interface OfKey { key: string, token: string }

declare module '@/common/server' {
  interface Operations {
    /** Gives a new key, with which a friend can take what was paid for them. */
    giveCourseRecord: [{ type?: Id, token: string, orderNo?: string, businessId?: Id }, string]
    giftCourseOrderV2: [OfKey, GivenThing]
    receiveCourseRecord: [OfKey, unknown]
  }
}
