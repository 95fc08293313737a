import type { Disease } from './disease-card.vue'
import type { Totals } from './experience-totals.vue'
import type { PageReply } from '@/common/reply'

declare module '@/common/server' {
  interface Operations {
    getDoctorExperienceDiseaseListForHead: [Record<string, never>, Totals | null]
    getDoctorExperienceDiseaseList: [{ pageNo: number, pageSize: number }, PageReply<Disease>]
  }
}
