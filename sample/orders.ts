import type { Course } from './courses.ts'
import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { difference } from '../src/common/price.ts'
import { finishTask } from './coin-tasks.ts'
import { couponsFor } from './coupons.ts'
import { tell } from './messages.ts'
import { awaitPayment, cancelPayment, newOrderNo } from './payments.ts'
import { isRegular, profileOf } from './profile.ts'
import { acceptReceipt, fillPurse, findPack, purseOf, takeFromPurse } from './purse.ts'
import { findPlace, offerOf, placesOf } from './school-places.ts'
import { faceOf, Refusal } from './server.ts'
import { courseOf } from './study.ts'

export interface Order {
  orderNo: string
  courseId: number
  productType: number
  payType: number
  amount: number
  couponId: string
  isForGiving: number
  /** 2 for the card on trial. */
  roleType?: number
  device: string
  recommenderStudentNo: string
  /** The name for the certificate, of a place in the private school. */
  userName?: string
  isPaid: boolean
  paidAt?: string
  /** The last day of a course that was not bought for good. */
  lastDay?: string
  /** The friend who has taken it, where it was bought for one. Before that, only that they were told. */
  friend?: { token?: string, alias?: string, face?: string, receivedAt?: string }
}

/** What the first courses send along. */
const gifts: Record<number, string> = {
  2: '四季药材标本卡（一套二十四张）',
  3: '十四经循行挂图',
}

/** Courses that are sold together, or with gifts, by the first of them. */
const bundles: Record<number, { title: string, coursePrice: number, courses: number[], gifts: string[] }> = {
  9: { title: '先学安全，再点艾条', coursePrice: 0, courses: [9], gifts: ['艾条', '灭火筒', '书签'] },
  25: { title: '厨房里的两门课', coursePrice: 19.9, courses: [25, 27], gifts: [] },
  28: { title: '家里的药和孩子', coursePrice: 0, courses: [28, 36], gifts: [] },
}

/** The year card opens the courses that are free for members. */
export const yearCard = { id: 1, price: 298, isGift: 0, giftName: '' }
/** For a week, and once for everybody. */
const trialCard = { id: 2, price: 9.9, isGift: 0, giftName: '' }
export const isInYearCard = ({ price, memberPrice }: Course) => price > 0 && !memberPrice

const formatTime = (day: dayjs.Dayjs) => day.format('YYYY-MM-DD HH:mm')

/** What a learner has bought who has been here for two years. */
function pastOrders(): Order[] {
  const order = (courseId: number, monthsAgo: number, amount: number, more: Partial<Order> = {}): Order => {
    const time = dayjs().subtract(monthsAgo, 'month')
    return { orderNo: `${time.format('YYYYMMDDHHmmss')}${String(courseId).padStart(4, '0')}`, courseId, productType: 1, payType: 2, amount, couponId: '', isForGiving: 0, device: 'android', recommenderStudentNo: '', isPaid: true, paidAt: formatTime(time), ...more }
  }
  return [
    order(4, 24, 99, { lastDay: dayjs().subtract(12, 'month').format('YYYY-MM-DD') }),
    order(1, 9, 199),
    order(7, 8, 89, { isForGiving: 1, payType: 1, friend: { alias: '小满煮茶', face: faceOf('小满煮茶'), receivedAt: formatTime(dayjs().subtract(8, 'month').add(3, 'hour')) } }),
    order(2, 3, 198, { isForGiving: 1, friend: {} }),
    // for coins, at the mall
    order(13, 2, 0, { payType: 15 }),
    order(3, 1, 239),
    order(5, 0, 168, { isForGiving: 1, payType: 4 }),
  ]
}

/** Orders that are not cancelled. */
const ordersOf = (learner: Learner): Order[] => learner.orders ??= isRegular(learner) ? pastOrders() : []

export const paidBy = (learner: Learner) => ordersOf(learner).filter(({ isPaid }) => isPaid)
/** What they have bought for themselves, or been given. */
const ownedBy = (learner: Learner) => paidBy(learner).filter(({ isForGiving }) => !isForGiving)
/** The orders that have brought them courses. */
export const courseOrdersOf = (learner: Learner) => ownedBy(learner).filter(({ productType }) => [1, 12, 15].includes(productType))
export const hasEnded = ({ lastDay }: Pick<Order, 'lastDay'>) => lastDay !== undefined && dayjs().isAfter(lastDay, 'day')
const isMember = (learner: Learner) => profileOf(learner).isVip === 1

/** The name that the learner signed up to the private school with. */
export const studentNameOf = (learner: Learner) => ownedBy(learner).filter(({ productType }) => productType === 13).at(-1)?.userName

/** How a course is sold to this learner, and by what right they have it already. */
export function saleOf(course: Course, learner: Learner) {
  const isYearCardCourse = isInYearCard(course)
  const isBought = courseOrdersOf(learner).some(order => order.courseId === course.id && !hasEnded(order))
  const isOpen = isYearCardCourse && Boolean(profileOf(learner).yearCard)
  return {
    yearCardCourseId: isYearCardCourse ? yearCard.id : '',
    payPrice: isMember(learner) && !isYearCardCourse ? course.memberPrice : course.price,
    useCoupon: course.price ? 1 : 0,
    hasCourseBuyoutRight: isBought,
    hasYearCardVipRight: isOpen,
    courseRightSource: isBought ? 'order' : isOpen ? 'yearCard' : '',
  }
}

/** What an order has to cost; goods that other subjects sell are taken at their word, but cost no less than nothing. */
function priceOf({ productType, roleType, courseId, couponId, amount, recommenderStudentNo }: Order, learner: Learner) {
  if (productType === 16)
    return roleType === 2 ? trialCard.price : yearCard.price
  if (productType === 13)
    return offerOf(courseId, learner, recommenderStudentNo).payPrice
  if (productType === 12)
    return bundles[courseId]?.coursePrice
  if (productType !== 1 && productType !== 15)
    return Math.max(0, amount)
  const { payPrice } = saleOf(courseOf(courseId), learner)
  const coupon = couponsFor(payPrice, courseId, learner).find(coupon => String(coupon.couponId) === couponId)
  if (couponId && !coupon)
    throw new Refusal(1001, '这张优惠券用不了了')
  return difference(payPrice, coupon?.amount ?? 0)
}

/** A year follows on what the learner still has. */
function openCard(roleType: number, learner: Learner) {
  const profile = profileOf(learner)
  const last = dayjs(profile.yearCard?.expirationDate.replaceAll('.', '-'))
  const expirationDate = (roleType === 2 ? dayjs().add(7, 'day') : last.add(1, 'year')).format('YYYY.MM.DD')
  Object.assign(profile, { yearCard: { roleType, expirationDate }, isVip: roleType === 1 ? 1 : profile.isVip })
}

/** Opens to the learner what was ordered. A course is open to whoever has its order. */
function open({ orderNo, productType, roleType, courseId }: Order, learner: Learner) {
  if ([1, 12, 15].includes(productType))
    tell(learner, { msgCategory: 4, msgTitle: `《${courseOf(courseId).title}》可以学了`, msgContent: '从第一讲开始，或者先翻翻目录。', linkUrl: 3, courseId })
  if (productType === 13) {
    placesOf(learner).push(courseId)
    const { trainingCampName, page } = findPlace(courseId)
    tell(learner, { msgCategory: 4, msgTitle: `您是${trainingCampName}的同学了`, msgContent: '班里已经开课，从这里进教室。', linkUrl: page })
  }
  // the first course has the order itself
  if (productType === 12)
    bundles[courseId]!.courses.slice(1).forEach(id => addCourse(learner, id, orderNo))
  if (productType === 16)
    openCard(roleType === 2 ? 2 : 1, learner)
}

/** The friend for whom it was ordered has it from now on. */
export function handOver(order: Order, friend: Learner) {
  const { alias, face } = profileOf(friend)
  order.friend = { token: friend.token, alias, face, receivedAt: formatTime(dayjs()) }
  ordersOf(friend).push({ ...order, isForGiving: 0, couponId: '', paidAt: order.friend.receivedAt, friend: undefined })
  open(order, friend)
}

function setPaid(order: Order, learner: Learner) {
  if (order.isPaid)
    return
  order.isPaid = true
  order.paidAt = formatTime(dayjs())
  if (order.payType === 4)
    takeFromPurse(learner, order.device, order.amount)
  if (order.productType === 2)
    fillPurse(learner, order.device, order.amount)
  if (order.productType === 1 || order.productType === 12)
    finishTask(learner, 'buy_course', Math.floor(order.amount))
  if (!order.isForGiving)
    open(order, learner)
}

export function findOrder(orderNo: string, learner: Learner) {
  const order = ordersOf(learner).find(order => order.orderNo === orderNo)
  if (!order)
    throw new Refusal(1001, '没有这个订单')
  return order
}

/** A course that was paid for elsewhere, as at the mall. */
export function addCourse(learner: Learner, courseId: number, orderNo: string) {
  const order: Order = { orderNo, courseId, productType: 1, payType: 15, amount: 0, couponId: '', isForGiving: 0, device: '', recommenderStudentNo: '', isPaid: false }
  ordersOf(learner).push(order)
  setPaid(order, learner)
}

export default {
  // /sample/faults?getYearCardVipPrice=gift sends something along with the year card
  '/api/lectures/getYearCardVipPrice': ({ roleType }, _, wish) => roleType === 2 ? trialCard : wish === 'gift' ? { ...yearCard, isGift: 1, giftName: '节气笔记本' } : yearCard,

  '/api/course/pay/preCreateOrderV3': ({ courseId }) => {
    const course = courseOf(courseId)
    return {
      coursePrice: course.price,
      vipCoursePrice: course.memberPrice,
      isGift: gifts[course.id] ? 1 : 0,
      giftName: gifts[course.id] ?? '',
      couponListDisplay: 1,
    }
  },
  '/api/course/pay/packageCoursePrePay': ({ courseId }) => {
    const bundle = bundles[Number(courseId)]
    if (!bundle)
      throw new Refusal(1001, '没有这个套装')
    const { title, coursePrice, courses, gifts } = bundle
    return { courseId: Number(courseId), title, coursePrice, courseNameList: courses.map(id => ({ courseName: courseOf(id).title })), giftNameList: gifts.map(giftName => ({ giftName })) }
  },
  '/api/course/pay/getCoursePayCouponList': ({ payAmount, courseId }, learner) => couponsFor(Number(payAmount), Number(courseId), learner),

  '/api/course/pay/createOrderV2': (params, learner) => {
    const { token, courseId, productType, payType, amount, couponId, isForGiving, addressId, device = 'android', recommenderStudentNo = '', userName, roleType } = params
    if (!token)
      throw new Refusal(100, '请先登录')
    if (payType === 3)
      return acceptReceipt(params, learner)
    const order: Order = {
      orderNo: newOrderNo(),
      courseId: Number(courseId),
      productType: Number(productType),
      payType,
      amount: Number(productType) === 2 ? findPack(params.productId).real : Number(amount),
      couponId: String(couponId ?? ''),
      isForGiving: Number(isForGiving ?? 0),
      roleType,
      device,
      recommenderStudentNo,
      userName,
      isPaid: false,
    }
    if (order.amount !== priceOf(order, learner))
      throw new Refusal(1001, '价格有变化，请重新下单')
    if (order.productType === 13 && !order.isForGiving && placesOf(learner).includes(order.courseId))
      throw new Refusal(1001, '这个班您已经报过名了')
    if ((order.productType === 13 ? findPlace(order.courseId).giftName : gifts[order.courseId]) && !addressId)
      throw new Refusal(1001, '赠品还不知道寄到哪里')
    if (payType === 4 && order.amount > purseOf(learner, device))
      throw new Refusal(1022, '荷包余额不足')
    ordersOf(learner).push(order)
    awaitPayment(order, learner, () => setPaid(order, learner))
    if (payType === 4)
      setPaid(order, learner)
    return order.orderNo
  },
  '/api/course/pay/cancelOrder': ({ orderNo }, learner) => {
    const order = findOrder(orderNo, learner)
    cancelPayment(order)
    ordersOf(learner).splice(ordersOf(learner).indexOf(order), 1)
  },
} satisfies Endpoints
