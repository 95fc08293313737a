import type { CourseForSale, Sale, SaleOption } from './order'
import { describe, expect, it } from 'vitest'
import { aes_encrypt } from './cipher'
import { offersYearCard, readDraft, toDraft, toOrder } from './order'

function sell(course: Partial<CourseForSale> = {}, rest: Partial<Sale> = {}): Sale {
  return {
    course: { courseId: 7, title: '孩子的小肚子', audioImg: '', payPrice: 29.9, ...course },
    quote: { coursePrice: 29.9, vipCoursePrice: 19.9, isGift: 1, giftName: '标本卡' },
    yearCard: { price: 298, isGift: 1, giftName: '笔记本' },
    coupon: { couponId: '', uniqKey: '', couponMoney: 0 },
    isMember: false,
    ...rest,
  }
}

const coupon = (couponMoney: number) => ({ couponId: 31, uniqKey: '3101', couponMoney })
const inYearCard = { yearCardCourseId: 1 }

it.each<[string, SaleOption, Sale, number]>([
  ['anybody', 'course', sell(), 29.9],
  ['a member', 'course', sell({}, { isMember: true }), 19.9],
  ['a member with a coupon', 'course', sell({}, { isMember: true, coupon: coupon(5) }), 14.9],
  ['a coupon worth more than the course', 'course', sell({}, { coupon: coupon(30) }), 0],
  ['a member, where the year card opens the course', 'course', sell(inYearCard, { isMember: true }), 29.9],
  ['a year card, whatever the coupon', 'year', sell(inYearCard, { coupon: coupon(30) }), 298],
])('the price for %s', (_, option, sale, amount) => {
  expect(toOrder(option, sale).amount).toBe(amount)
})

it('orders name what is bought, and take a coupon for the course only', () => {
  const sale = sell(inYearCard, { coupon: coupon(5) })
  expect(toOrder('course', sale)).toEqual({ courseId: 7, productType: 1, couponId: 31, amount: 24.9, isForGiving: 0 })
  expect(toOrder('year', sale)).toEqual({ courseId: 7, productType: 16, roleType: 1, couponId: '', amount: 298, isForGiving: 0, title: '年卡', giftName: '笔记本' })
  expect(toDraft('course', sale)).toMatchObject({ productType: 15, couponId: 31, amount: 24.9, title: '孩子的小肚子', giftName: '标本卡' })
  expect(toDraft('year', sale)).toMatchObject({ productType: 16, couponId: '', amount: 298, title: '年卡', giftName: '笔记本', yearCardCourseId: 1 })
  expect(toDraft('course', sell())).toMatchObject({ productType: 1 })
})

it.each([
  ['a course outside its catalogue', sell(), false],
  ['a course in its catalogue', sell(inYearCard), true],
  ['who has one already', sell({ ...inYearCard, hasYearCardVipRight: 1 }), false],
  ['an offer that has not come', sell(inYearCard, { yearCard: {} }), false],
  ['an offer without a price', sell(inYearCard, { yearCard: { price: null } }), false],
])('the year card for %s', (_, sale, isOffered) => {
  expect(offersYearCard(sale)).toBe(isOffered)
})

describe('a draft in a page\'s query', () => {
  const draft = { courseId: 7, productType: 12, amount: 99, title: '四季套装 100% & "礼物"', giftNameList: [{ giftName: '香囊' }] }

  it('is read plain and enciphered', () => {
    expect(readDraft(JSON.stringify(draft))).toEqual(draft)
    expect(readDraft(decodeURIComponent(aes_encrypt(JSON.stringify(draft))))).toEqual(draft)
    expect(readDraft(JSON.stringify({ ...draft, productType: '12', amount: '0', giftNameList: 5 }))).toEqual({ ...draft, amount: 0, giftNameList: [] })
    expect(readDraft(JSON.stringify({ ...draft, giftNameList: [null, ...draft.giftNameList] }))).toEqual(draft)
  })

  it.each([
    undefined,
    '',
    'null',
    '12',
    '{"courseId":7',
    '{"courseId":7,"productType":1}',
    '{"productType":1,"amount":5}',
    '{"courseId":7,"productType":1,"amount":""}',
    '{"courseId":7,"productType":1,"amount":null}',
    '{"courseId":7,"productType":1,"amount":-5}',
    '{"courseId":7,"productType":13,"amount":5}',
  ])('is none: %s', (text) => {
    expect(readDraft(text)).toBeUndefined()
  })
})
