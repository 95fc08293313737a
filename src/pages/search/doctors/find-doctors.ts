import type { DoctorsHead, PointType } from './operations'
import type { Id } from '@/common/contents'
import { reactive } from 'vue'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'

/** The famous doctors who have experience with what was searched for. */
export interface FoundDoctors {
  keyword: string
  doctorCount: number
  /** Empty when there are no doctors. Undefined while that is not known yet. */
  faces?: string[]
  diseaseId?: Id | null
  /** Empty when the word is no disease, but something that doctors use. */
  pointTypes: PointType[]
}

/** Principles of treatment and places of a disease stand on the page of the doctors alone. */
const leftOut = [5, 7]

export const facesOf = (head?: DoctorsHead | null) => head?.doctorHeadPortrait?.split(',').filter(Boolean) ?? []

/** Comes with the first reply, so that a search can go on. Whether doctors use what is no disease turns out beside it. */
export async function findDoctors(keyword: string): Promise<FoundDoctors> {
  const head = await server.getDoctorSearchHead({ keyword })
  const pointTypes = listOf(head?.pointTypeList).filter(({ pointType }) => !leftOut.includes(pointType))
  const found: FoundDoctors = reactive({ keyword, diseaseId: head?.diseaseId, doctorCount: head?.doctorCount ?? 0, faces: facesOf(head), pointTypes })
  if (!pointTypes.length) {
    found.faces = undefined
    server.getDoctorSearchHeadByPointType({ keyword }).catch(() => null).then((head) => {
      found.doctorCount = head?.doctorCount ?? 0
      found.faces = facesOf(head)
    })
  }
  return found
}
