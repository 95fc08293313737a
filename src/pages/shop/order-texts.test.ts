import type { MallOrder } from '@/store/operations'
import { expect, it } from 'vitest'
import { amountsOf, stateOf } from './order-texts'

const order = { type: 1, status: 20, num: 2, unitPrice: 39.9, tongBaoNum: 500, totalPrice: 79.8, formatOffsetMoney: 30, formatRealPrice: 49.8, coinNum: 3000 } as MallOrder

it.each<[string, Partial<MallOrder>]>([
  ['等待发货', { expressNo: '' }],
  ['已发货', { expressNo: 'SL1' }],
  ['交易成功', { type: 2 }],
  ['已退费', { refundStatus: 2, expressNo: 'SL1' }],
  ['已退费', { refundStatus: 2, status: 10 }],
  ['', { status: 10 }],
  ['', { type: 5 }],
])('an order is said to be "%s"', (state, change) => {
  expect(stateOf({ ...order, ...change })).toBe(state)
})

it.each<[string, Partial<MallOrder>, string[]]>([
  ['money and an offset', { paymentType: 1 }, ['￥39.9×2', '商品总价:￥79.8（青穹通宝抵现￥30)', '￥49.8']],
  ['money without an offset', { paymentType: 1, formatOffsetMoney: 0 }, ['￥39.9×2', '商品总价:￥79.8', '￥49.8']],
  ['coins', { paymentType: 2, unitPrice: 1500, totalPrice: 3000 }, ['1500通宝×2', '商品总价:通宝3000', '通宝3000']],
  ['money and coins', { paymentType: 3, coinNum: 1000 }, ['￥39.9+500通宝×2', '商品总价:￥79.8+1000通宝', '￥49.8+1000通宝']],
  ['money alone', { paymentType: 4 }, ['￥39.9×2', '商品总价:￥79.8', '￥49.8']],
])('an order that was paid with %s', (_, change, texts) => {
  expect(Object.values(amountsOf({ ...order, ...change }))).toEqual(texts)
})
