import type { Review } from './physician-certification/physician-certification.vue'
import type { Account } from './setup/cancellation.vue'
import type { Rights } from './setup/rights'
import type { Choice } from '@/common/choice'
import type { Id } from '@/common/contents'

interface OfLearner { token: string }

declare module '@/common/server' {
  interface Operations {
    // the profile
    getUserInfoDetail: [OfLearner, Record<string, unknown>]
    updateUser: [OfLearner & Record<string, unknown>, unknown]
    getSelectDictList: [{ dictType: string }, { dictKey: Id, dictValue: string }[]]

    // certified physicians
    getQualificationInfo: [OfLearner, Review | null]
    addQualification: [OfLearner & { certificateTypeId: string, certificateImage: string }, unknown]
    delQualification: [OfLearner & { isDel: number }, unknown]
    getBasicsTypeList: [{ type: number }, Choice[]]

    getAboutInfo: [{ type: number }, { about?: string } | null]

    // cancelling the account
    getLogoutStatus: [OfLearner, boolean | null]
    logoutPreInfo: [OfLearner, Account]
    /** Null for who has nothing to lose. */
    getUserRightsInfo: [OfLearner & { code: string }, Rights | null]
    logoutApplication: [OfLearner & { phone?: string }, unknown]
    cancelLogout: [OfLearner & { phone: string }, unknown]
  }
}
