import type { GiftOrder } from './use-gift'
import type { PageReply } from '@/common/reply'

declare module '@/common/server' {
  interface Operations {
    /** What the learner has bought for friends, the latest first. */
    getGiveFriendListV2: [{ token: string, pageNo: number, pageSize: number }, PageReply<GiftOrder>]
  }
}
