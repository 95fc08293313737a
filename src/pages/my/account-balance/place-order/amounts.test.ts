import type { ProductPurchase } from './amounts'
import { expect, it } from 'vitest'
import { calculate, nothing } from './amounts'

const product = { price: 39.9, vipPrice: 31.9, coinNum: 500, vipCoinNum: 400, totalCoinNum: 5000, isVip: 0, isSecretVip: 0 } as ProductPurchase

it.each<[string, Partial<ProductPurchase>, number, boolean, [price: number, coins: number, coinPrice: number]]>([
  ['coins pay a part', { paymentType: 1 }, 2, true, [29.8, 5000, 50]],
  ['coins pay all', { paymentType: 1, totalCoinNum: 9000 }, 2, true, [0, 7980, 79.8]],
  ['coins are just enough', { paymentType: 1, totalCoinNum: 7980 }, 2, true, [0, 7980, 79.8]],
  ['there are no coins', { paymentType: 1, totalCoinNum: 0 }, 2, true, [79.8, 0, 0]],
  ['coins are off, and stay as they were', { paymentType: 1 }, 2, false, [79.8, 7, 0.07]],
  ['only coins', { paymentType: 2 }, 3, true, [0, 1500, 0]],
  ['money and coins', { paymentType: 3, price: 9.9 }, 2, true, [19.8, 1000, 0]],
  ['only money', { paymentType: 4 }, 3, true, [119.7, 0, 0]],
  ['a member of the app', { paymentType: 3, isVip: 1 }, 1, true, [31.9, 400, 0]],
  ['a member of the 秘典 library', { paymentType: 3, isSecretVip: 1 }, 1, true, [31.9, 400, 0]],
])('%s', (_, change, num, isActive, [totalPrice, totalCoin, totalCoinPrice]) => {
  const before = { ...nothing, totalCoin: 7, totalCoinPrice: 0.07 }
  expect(calculate({ ...product, ...change }, num, isActive, before)).toEqual({ totalPrice, totalCoin, totalCoinPrice })
})
