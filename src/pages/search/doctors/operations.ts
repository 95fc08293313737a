import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'

/** What experience can be about: formulas, herbs, acupoints … The search over everything names it in full. */
export interface PointType { pointType: number, pointTypeName: string, pointTypeAlias: string }

/** A point on which famous doctors have experience with a disease. */
export interface ExperiencePointRow {
  ids: Id
  pointName: string
  pointType: number
  diseaseName?: string | null
  diseaseId: Id
  experiencePoint: Id
  originalSource?: string | null
  /** How often it helps or is used, in percent. 0 where nobody counted. */
  minData?: number | null
  maxData?: number | null
  recommendCount?: number | null
  unRecommendCount?: number | null
  /** 1 when the learner is a member. */
  isVuRiviVip?: number | null
}

/** How many doctors there are, and their faces, joined by commas. */
export interface DoctorsHead { doctorCount?: number | null, doctorHeadPortrait?: string | null }

interface DiseaseHead extends DoctorsHead { diseaseId?: Id | null, pointTypeList?: (PointType | null)[] | null }

/** What the doctors found can be narrowed down by. */
export interface DoctorFilters {
  doctorDesignationList?: { id: Id, title: string }[] | null
  doctorSectList?: { id: Id, title: string }[] | null
  yearList?: { id: Id, name: string }[] | null
  areaList?: string[] | null
  diseaseSubtypeList?: string[] | null
  syndromesList?: string[] | null
}

interface AskedPoints { keyword: string, pageNo: number, pageSize: number, token: string }
export type ChosenDoctors = Record<'tagId' | 'sectId' | 'yearRange' | 'area' | 'diseaseSubtype' | 'syndromes', string>

declare module '@/common/server' {
  interface Operations {
    getDoctorSearchHead: [{ keyword: string }, DiseaseHead | null]
    getDoctorSearchHeadByPointType: [{ keyword: string }, DoctorsHead | null]
    /** The points on which there is experience with a disease. */
    selectPointListByType: [AskedPoints & { pointType?: Id } & Partial<ChosenDoctors>, PageReply<ExperiencePointRow>]
    /** The diseases with which there is experience on a point. */
    selectPointListByType4Point: [AskedPoints, PageReply<ExperiencePointRow>]
    selectDoctorSearchFilterList: [{ keyword: string, pointType?: Id }, DoctorFilters | null]
    doctorSearchViewCount: [{ ids: Id, token: string }, unknown]
  }
}
