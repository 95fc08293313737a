import type { Course } from './courses.ts'
import type { Order } from './orders.ts'
import type { Endpoints, Learner } from './server.ts'
import { courses } from './courses.ts'
import { findOrder, handOver, isInYearCard, paidBy, saleOf, yearCard } from './orders.ts'
import { profileOf } from './profile.ts'
import { findPlace } from './school-places.ts'
import { paged, picture, Refusal } from './server.ts'
import { courseOf, materialsOf } from './study.ts'

/** What was paid for friends, by the keys in the links to it. */
const given = new Map<string, { order: Order, giver: Learner }>()

const payNames: Record<number, string> = { 1: '支付宝', 2: '微信支付', 4: '荷包' }

/** A code that the app has no answer of its own for. */
const notNow = 1002

const countLessons = (courses: Course[]) => courses.flatMap(materialsOf).flatMap(({ items }) => items).length

/** What the order is for. */
function thingOf({ productType, courseId }: Order) {
  if (productType === 16)
    return { type: 2, title: '年卡会员', photo: '/static/annual-pass/year_card_vip.png', descr: '一年里，会员课程随意学', materialCount: countLessons(courses.filter(isInYearCard)) }
  if (productType === 13) {
    const { trainingCampName: title, materialCount } = findPlace(courseId)
    return { type: 3, title, photo: picture(title), descr: '和同学一起，跟着老师学完一本书', materialCount }
  }
  const course = courseOf(courseId)
  return { type: 1, title: course.title, photo: picture(course.title), descr: course.subtitle, materialCount: countLessons([course]) }
}

function findGiven(key: string, token: string) {
  const gift = given.get(key)
  if (!gift)
    throw new Refusal(notNow, '没有找到这份礼物，请好友再发一次')
  const { friend } = gift.order
  // who asks again may not have heard that they have it
  if (friend?.receivedAt && friend.token !== token)
    throw new Refusal(notNow, '这份礼物已经被领取了')
  return gift
}

export default {
  // the latest first
  '/api/userCourse/getGiveFriendListV2': (page, learner) => paged(paidBy(learner).filter(({ isForGiving }) => isForGiving).reverse().map((order) => {
    const { orderNo, productType, courseId, amount, payType, paidAt, friend } = order
    return {
      orderNo,
      ...thingOf(order),
      courseId: productType === 16 ? yearCard.id : courseId,
      price: amount,
      addTime: paidAt,
      payName: payNames[payType],
      isRecieved: friend?.receivedAt ? 2 : friend ? 1 : 0,
      alias: friend?.alias,
      face: friend?.face,
      receiveTime: friend?.receivedAt,
    }
  }), page),

  '/api/course/v3/giveCourseRecord': ({ token, orderNo }, giver) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    const order = findOrder(orderNo, giver)
    if (order.friend?.receivedAt)
      throw new Refusal(notNow, '好友已经领取了这份礼物')
    order.friend ??= {}
    const key = `gift-${given.size + 1}-${orderNo}`
    given.set(key, { order, giver })
    return key
  },
  '/api/userCourse/giftCourseOrderV2': ({ key, token }) => {
    const { order, giver } = findGiven(key, token)
    const { alias, face } = profileOf(giver)
    return { ...thingOf(order), price: order.amount, alias, face }
  },
  '/api/course/v3/receiveCourseRecord': ({ key, token }, learner) => {
    const { order, giver } = findGiven(key, token)
    if (!token)
      throw new Refusal(100, '请先登录')
    if (order.friend?.token === token)
      return
    if (giver === learner)
      throw new Refusal(notNow, '这是您送出的礼物，请发给好友领取')
    if (thingOf(order).type === 1 && saleOf(courseOf(order.courseId), learner).hasCourseBuyoutRight)
      throw new Refusal(notNow, '这门课您已经有了')
    handOver(order, learner)
  },
} satisfies Endpoints
