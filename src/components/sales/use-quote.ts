import type { ChosenCoupon, Coupon, CourseForSale, OrderQuote, Sale, YearCardPrice } from '@/common/order'
import { computed, ref, shallowRef } from 'vue'
import { directPost } from '@/common/direct'
import { noCoupon, priceOf } from '@/common/order'
import { onShow, usePage } from '@/platform/pages'
import { store } from '@/store'
import { getUserYearCardRole } from '@/store/session'

export function postToCourses<Data>(path: string, data: object = {}) {
  return directPost<Data>(store.shareCourseUrl + path, { token: store.token, ...data })
}

declare module '@/platform/pages' {
  interface PageData extends ChosenCoupon {}
}

/** What a course costs this learner now, with the coupon that they chose. */
export function useQuote(course: () => CourseForSale) {
  // the coupon chooser writes into the page below it
  const { data: coupon } = usePage({ ...noCoupon })
  const orderData = shallowRef<OrderQuote>()
  const couponNum = ref(0)
  const nianKaData = shallowRef<YearCardPrice>({})
  const isMember = computed(() => Boolean(store.vuex_userInfo && store.vuex_userInfo.isVip === 1))

  /** Undefined until the server has named its price. */
  const sale = computed<Sale | undefined>(() => orderData.value && {
    course: course(),
    quote: orderData.value,
    yearCard: nianKaData.value,
    coupon,
    isMember: isMember.value,
  })

  async function getYearCardVipPrice() {
    nianKaData.value = await postToCourses<YearCardPrice | null>('/api/lectures/getYearCardVipPrice') ?? {}
  }

  onShow(async () => {
    if (!store.token)
      return
    await getUserYearCardRole()
    getYearCardVipPrice()
  })

  /** Asks anew what there is to pay. A coupon that was chosen before is put back. */
  async function preCreateOrder() {
    Object.assign(coupon, noCoupon)
    orderData.value = undefined
    const { courseId, yearCardCourseId, payPrice, useCoupon } = course()
    if (yearCardCourseId)
      getYearCardVipPrice()
    const quote = await postToCourses<OrderQuote>('/api/course/pay/preCreateOrderV3', { courseId, payPrice })
    const payAmount = priceOf({ course: course(), quote, isMember: isMember.value })
    const coupons = useCoupon === 0 ? [] : await postToCourses<Coupon[] | null>('/api/course/pay/getCoursePayCouponList', { courseId, payAmount })
    couponNum.value = coupons?.length ?? 0
    orderData.value = quote
  }

  return { coupon, couponNum, sale, preCreateOrder }
}
