import type { StationMessage } from './details.vue'
import type { MessageCategory } from './news.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'

declare module '@/common/server' {
  interface Operations {
    selectMsgInStationListByUserId: [{ token: string }, { records: MessageCategory[] | null } | null]
    selectMsgInStationInfoList: [{ token: string, pageNo: number, pageSize: number, msgCategory?: string }, PageReply<StationMessage>]
    updateMsgInStationClickStatus: [{ token: string, recordId: Id }, unknown]
    /** Gives 1 when the learner has the course. */
    checkCoursePay4App: [{ token: string, courseId: Id }, number]
  }
}
