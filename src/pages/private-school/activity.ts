import type { Id } from '@/common/contents'
import type { PageQuery, PageTarget } from '@/platform/pages'
import type { PurchaseName } from '@/store/sales/sellers'
import { readIdentifier } from '@/common/cipher'
import { isJustPaid } from '@/store/sales/purchases'

/** A day of study away from the phone, as the medical school's lists show it. */
export interface ActivityCard {
  activityId: Id
  activityName: string
  coverImg: string
  activityTime: string
  activityPlace: string
  /** 1 takes sign-ups. */
  activityStatus: number
  activityStatusDesc?: string
  buttonStatusDesc?: string
  /** 1 when the learner has signed up. */
  signupStatus: number
  isShowEnrollNum?: number
  enrollNum: number
  limitNum: number
  price: number
  intro?: string | null
  /** A course with which to prepare. */
  previewCourseId?: Id | null
}

export interface MedicalSchoolActivity extends ActivityCard {
  listCover?: string
  detailStatusDesc?: string
  activityTimeDesc?: string
  activityPlaceDesc?: string
  activityHighlights?: string | null
  feeIncludes?: string | null
  contactInfo?: string | null
  notice?: string | null
  teacherIds?: Id | null
  /** The learner's own number. */
  phone?: string
}

/** Some links call an activity a camp, and hide its id. */
export const activityIdOf = ({ activityId, trainingCampId }: PageQuery) => readIdentifier(activityId || trainingCampId)

/** A place in an activity, as something that can be bought. */
export const placeIn = (activityId: Id): PurchaseName => `activity-${activityId}`

/** The learner takes part. The server may not have heard yet of a place that was just paid for. */
export function hasPlace({ activityId, signupStatus }: Pick<ActivityCard, 'activityId'> & Partial<ActivityCard>): boolean {
  return signupStatus === 1 || isJustPaid(placeIn(activityId))
}

/** Where a card leads: to the sign-up while there is something to sign up for. */
export function activityPage(activity: ActivityCard): PageTarget {
  const { activityId, activityStatus, signupStatus } = activity
  const isJoined = hasPlace(activity)
  return activityStatus === 1 && !isJoined
    ? { to: '/pages/private-school/propaganda', query: { activityId } }
    : { to: '/pages/private-school/detail', query: { activityId, registered: isJoined ? 1 : Number(signupStatus ?? 0) } }
}

/** How many of the places are taken, in percent. */
export function takenPart({ enrollNum, limitNum }: Pick<ActivityCard, 'enrollNum' | 'limitNum'>): number {
  return limitNum > 0 ? Math.min(100, Math.max(0, enrollNum / limitNum * 100)) : 0
}
