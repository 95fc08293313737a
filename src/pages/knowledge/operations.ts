import type { KnowledgeEntry } from './entry-settings'
import type { Id } from '@/common/contents'
import type { Mark } from '@/common/taps'
import type { PlayCredentials } from '@/platform/video-service'

interface AskedEntry { id: Id, type: number, appKey: string, token: string }
type DetailCall = [AskedEntry, KnowledgeEntry | null]

interface Marked { businessId: Id, token: string, status: Mark, type: number }
type CollectCall = [Marked, { isCollect?: Mark } | null]
type UsefulCall = [Marked, { isUseful?: Mark, totalUseful: number } | null]

declare module '@/common/server' {
  interface Operations {
    getMedicineChinesePatentDetail: DetailCall
    getMedicineChineseTraditionalDetail: DetailCall
    getMedicinePrescriptionDetail: DetailCall
    getMedicineDictionaryDetail: DetailCall
    getMedicineDiseaseDetail: [{ diseaseId: Id, token: string }, KnowledgeEntry | null]
    getMedicineAcupointsDetail: [{ acupointsId: Id, token: string }, KnowledgeEntry | null]

    medicineDictionaryDealCollect: CollectCall
    medicineDiseaseDealCollect: CollectCall
    medicineAcupointsDealCollect: CollectCall
    medicineDictionaryDealUseful: UsefulCall
    medicineDiseaseDealUseful: UsefulCall
    medicineAcupointsDealUseful: UsefulCall

    /** Tells the editors of a mistake. */
    userErrorCorrectionDealAdd: [{ conId: Id, token: string, source: number, errorType: number, errorContent: string, otherRemark: string }, unknown]
    /** Credentials for a video by its id at the video service. */
    getVideoPlaySTSV2: [{ vid: string, duration?: number }, PlayCredentials]
  }
}
