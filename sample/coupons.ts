import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { profileOf } from './profile.ts'
import { paged, Refusal } from './server.ts'
import { checkCode, register } from './sign-in.ts'

interface Coupon {
  /** One coupon of one learner. */
  uniqKey: string
  couponId: number
  /** 1 is good for every order of at least `cond`, 2 only for the course with that id. */
  type: number
  amount: number
  cond: number
  couponName: string
  endTime: string
}

/** What every learner begins with, and for how many days it is good. The third is worth more than the cheapest courses. */
const welcome = [
  { couponId: 31, type: 1, amount: 20, cond: 99, couponName: '新学员见面礼', days: 30 },
  { couponId: 32, type: 1, amount: 50, cond: 239, couponName: '经典课程满减券', days: 30 },
  { couponId: 33, type: 1, amount: 30, cond: 1, couponName: '任选一门课', days: 30 },
  { couponId: 34, type: 2, amount: 60, cond: 12, couponName: '《温病八讲》专用券', days: 60 },
  { couponId: 35, type: 1, amount: 10, cond: 49, couponName: '节气听课券', days: -3 },
]

/** Whose coupon it is, by its key: a friend's browser knows nothing else. */
const owners = new Map<string, Learner>()
/** The phone number of the friend who took it, by its key. */
const friends = new Map<string, string>()

const lastDay = (days: number) => dayjs().add(days, 'day').format('YYYY-MM-DD')

function couponsOf(learner: Learner): Coupon[] {
  learner.coupons ??= welcome.map(({ days, ...coupon }) => ({ ...coupon, uniqKey: `${coupon.couponId}${profileOf(learner).userId}`, endTime: lastDay(days) }))
  for (const { uniqKey } of learner.coupons)
    owners.set(uniqKey, learner)
  return learner.coupons
}

/** Another one for the learner, good for so many days. */
export function addCoupon(learner: Learner, coupon: Omit<Coupon, 'uniqKey' | 'endTime'>, days: number) {
  couponsOf(learner).push({ ...coupon, uniqKey: `${coupon.couponId}${profileOf(learner).userId}${Date.now()}`, endTime: lastDay(days) })
}

/** 1 can be used, 2 was used, 3 has expired. */
function statusOf({ uniqKey, couponId, endTime }: Coupon, learner: Learner) {
  // an order names only the kind of its coupon
  const used = (learner.orders ?? []).filter((order: { couponId: string }) => order.couponId === String(couponId)).length
  const alike = couponsOf(learner).filter(coupon => coupon.couponId === couponId)
  if (alike.findIndex(coupon => coupon.uniqKey === uniqKey) < used)
    return 2
  return endTime < dayjs().format('YYYY-MM-DD') ? 3 : 1
}

/** What can be used for a course at this price. */
export function couponsFor(amount: number, courseId: number, learner: Learner) {
  return couponsOf(learner).filter(coupon => amount > 0 && (coupon.type === 1 ? coupon.cond <= amount : coupon.cond === courseId) && statusOf(coupon, learner) === 1)
}

export const countUsable = (learner: Learner) => couponsOf(learner).filter(coupon => statusOf(coupon, learner) === 1).length

/** A coupon that a friend can still take. */
function findGiven(uniqKey: string) {
  const owner = owners.get(uniqKey)
  const coupon = owner && couponsOf(owner).find(coupon => coupon.uniqKey === uniqKey)
  if (!coupon)
    throw new Refusal(1001, '没有找到这张优惠券')
  if (friends.has(uniqKey))
    throw new Refusal(1001, '这张优惠券已经被领走了')
  if (statusOf(coupon, owner) !== 1)
    throw new Refusal(1001, '这张优惠券用不了了')
  return { coupon, owner }
}

export default {
  '/api/userCoupon/getUserCouponList': ({ status, ...page }, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    const coupons = couponsOf(learner).filter(coupon => !status || statusOf(coupon, learner) === Number(status))
    return paged(coupons.map(({ uniqKey, type, cond, amount, couponName, endTime }) => (
      { uniqKey, type, typeName: type === 1 ? '通用券' : '专用券', cond, offsetAmount: amount, title: couponName, endTime })), page)
  },
  '/api/userCoupon/gift': ({ uniqKey }) => {
    const { type, amount, cond, couponName, endTime } = findGiven(uniqKey).coupon
    return { type, amount, offsetAmount: amount, cond, title: couponName, endTime }
  },
  '/api/userCoupon/receiveCoupon': ({ uniqKey, phone, code }) => {
    // a code is used up by what it proves, also when the reply is lost
    if (friends.get(uniqKey) === phone)
      throw new Refusal(1001, '您已经领过这张优惠券了，它在您的青穹账号里')
    const { coupon, owner } = findGiven(uniqKey)
    checkCode(phone, code)
    const friend = register(phone)
    if (friend === owner)
      throw new Refusal(1001, '这是您自己的优惠券，送给朋友吧')
    owner.coupons = couponsOf(owner).filter(other => other !== coupon)
    friend.coupons = [...couponsOf(friend), coupon]
    owners.set(uniqKey, friend)
    friends.set(uniqKey, phone)
  },
} satisfies Endpoints
