import type { SaleLesson } from './curriculum/contents'
import type { CourseSaleInfo } from './curriculum/course-sale'
import type { TrialItem } from './curriculum/trial'
import type { ProductPurchase } from './place-order/amounts'
import type { SchoolPlaceOffer } from './private-school-pay/school-place'
import type { Id, LessonContents } from '@/common/contents'
import type { PageReply } from '@/common/reply'

interface OfCourse { courseId?: Id, token: string }
interface OfYearCardCourse extends OfCourse { yearCardCourseId: Id }
/** A course as the older pages show it. */
interface CourseSummary {
  infoImg?: string
  /** The number of parts that are out, and of learners. */
  updatePeriods?: Id
  curpeople?: Id
  priceS?: Id
  originPriceS?: Id
  vipPriceS?: Id
  courseInfoList?: { title?: string, content: string }[] | null
}
/** Beside what is bought: what the learner is to pay, and for a prize the record of its winning. */
interface ProductOrder {
  token: string
  appKey: string
  productId: Id
  num: number
  payType: number
  device: string
  addressId?: Id
  remark: string
  realPrice: number
  coinNum: number
  isLottery: number
  /** 1 when coins pay a part of the money. */
  useCoin: number
  winRecordId?: string
}
interface SaleContents { list: SaleLesson[] | null }

declare module '@/common/server' {
  interface Operations {
    // courses that the year card opens have addresses of their own
    courseInfoPayBeforeV4: [OfCourse & { appKey: string }, CourseSaleInfo]
    yearCardCourseInfoPayBefore: [OfCourse & { yearCardCourseId?: Id, appKey: string }, CourseSaleInfo]
    getCourseContentsByCourseId4AppV2: [OfCourse, SaleContents | null]
    getYearCardCourseContents: [OfYearCardCourse, SaleContents | null]

    /** `value` is 1 where coins are not to be bought in the App Store. */
    applyPaySwitch: [{ token: string }, { value: number }]
    getVuRiviPrice: [{ token: string }, unknown]

    prePayPrivateSchool: [{ token: string, trainingCampId: Id }, SchoolPlaceOffer]
    checkReferralCode: [{ token: string, trainingCampId: Id, referralCode: string }, Pick<SchoolPlaceOffer, 'price' | 'payPrice' | 'alumniReferralPrice'>]

    getProductPurchaseNew: [{ token: string, num: number, productId: Id }, ProductPurchase]
    /** Gives the order's number. */
    dealProductOrderNew: [ProductOrder, string]

    /** This call also tells the server how far the learner has come with an order. */
    courseInfoPayBefore: [OfCourse & { appKey: string }, CourseSummary | null]
    getUserCourseInfo4AppV2: [{ materialId: Id, token: string }, LessonContents]
    freeMaterialsV2: [OfCourse & { pageSize: number }, PageReply<TrialItem>]
    likeCourse: [OfCourse & { appKey: string, status: number }, { courseTotalLike?: number, favor?: number } | null]
  }
}
