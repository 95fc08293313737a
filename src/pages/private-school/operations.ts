import type { MedicalSchoolActivity } from './activity'
import type { ActivityTeacher } from './activity-about.vue'
import type { Certificate } from './graduation.vue'
import type { SchoolHead } from './school-head.vue'
import type { SignUp } from './sign-up-form.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { RankRow } from '@/components/learner/ranking-table.vue'

interface ListPage { token: string, pageNo: number, pageSize: number }
interface OfActivity { token: string, activityId: Id }
interface ActivityOrder extends SignUp { token: string, courseId: Id, payType: number, amount: number, device: string, agreeNotice: 1 }

declare module '@/common/server' {
  interface Operations {
    // activities
    queryMedicalSchoolHome: [Record<string, never>, SchoolHead | null]
    queryMedicalSchoolActivity: [ListPage, PageReply<MedicalSchoolActivity>]
    queryMyEnrollList: [ListPage, PageReply<MedicalSchoolActivity>]
    queryMedicalSchoolDetail: [OfActivity, MedicalSchoolActivity | null]
    /** Refuses whoever has signed up already. */
    queryMedicalSchoolApplyInfo: [OfActivity, MedicalSchoolActivity | null]
    queryTeacherDetailList: [{ ids: Id }, ActivityTeacher[] | null]
    /** Gives nothing when it went well. */
    freeOrder: [OfActivity & SignUp & { agreeNotice: 1 }, unknown]
    preMedicalSchoolOrder: [OfActivity, { activityId: Id, payPrice: number } | null]
    /** Gives the order's number. */
    createMedicalSchoolOrder: [ActivityOrder, string]

    getPSDayRankList: [{ token: string, trainingCampId: Id }, { rankList?: RankRow[] | null, totalIntegral?: Id, myRank?: Id, taskStatusDesc?: string | null }]
    getPSIntegralRule: [{ token: string, trainingCampId: Id }, string]
    getMyCertificate: [{ token: string, trainingCampId: Id }, Certificate | null]
  }
}
