import type { CampCard } from './camp/camp-card.vue'
import type { Region } from './sheet/areas'
import type { Id } from '@/common/contents'
import type { PromotionItem } from '@/common/promotion'
import type { PageReply } from '@/common/reply'

declare module '@/common/server' {
  interface Operations {
    getAdvertisementV2: [{ requestSource: string, device: string, displayType: number }, PromotionItem | null]
    /** The training camps of a course, all of them, or with `isMyself` 1 those that the learner has joined. */
    getTCList: [{ token: string, courseId?: Id, isMyself?: number, pageNo: number, pageSize: number }, PageReply<CampCard>]
    /** Counts a share of a 秘典 entry. */
    secretDealShare: [{ secretId: Id, token: string, type: number }, unknown]
    /** Sends a code to the phone. */
    loginCode: [{ phone: string, codeType?: number, deviceId: string, version: string }, unknown]
    /** The world, down to its counties. */
    zudArea: [undefined, Region[]]
  }
}
