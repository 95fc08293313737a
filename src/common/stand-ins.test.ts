import { afterEach, expect, it, vi } from 'vitest'
import { config } from '@/config'
import { buyInAppStore, findStoreProducts, hasAppStore, storePurchases } from '@/platform/app-store'
import { requestPayment } from '@/platform/payment'
import { openPayment, payCodes } from '@/platform/payment-outcome'
import { findShareApps } from '@/platform/sharing'
import { canSignInWithApple, canSignInWithWeChat, openAccountChoice, signInWithApple, signInWithWeChat } from '@/platform/sign-in'
import { keepPayable } from './pay'

// an iPhone's browser
const place = vi.hoisted(() => ({ isWeChat: false }))
vi.mock('@/platform/device', () => ({ isPhoneApp: false, isIos: true, isInWeChat: () => place.isWeChat }))

const ways = [1, 2, 4, 7].map(payType => ({ payType }))

afterEach(() => {
  Object.assign(config, { isSample: true })
  place.isWeChat = false
  vi.unstubAllGlobals()
})

it('with the sample servers, a browser plays the apps that it cannot open', async () => {
  expect(await keepPayable(ways)).toEqual(ways)
  expect([await canSignInWithWeChat(), canSignInWithApple(), hasAppStore()]).toEqual([true, true, true])
  const paid = requestPayment({ provider: 'alipay' })
  openPayment.value!.end(payCodes.cancelled)
  expect(await paid).toBe(payCodes.cancelled)
})

it('with other servers, a browser offers what it can do, and nobody has paid or signed in', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('navigator', {})
  Object.assign(config, { isSample: false })
  const store = vi.fn(() => true)
  storePurchases(store)

  expect(await keepPayable(ways)).toEqual([{ payType: 4 }])
  expect([await canSignInWithWeChat(), canSignInWithApple(), hasAppStore()]).toEqual([false, false, false])
  expect([await findStoreProducts(['coins.68']), await findShareApps()]).toEqual([[], []])
  // even when something asks for it all the same
  for (const provider of ['alipay', 'wxpay', 'baidu'] as const)
    expect(await requestPayment({ provider, orderInfo: 'signed' })).toBe(payCodes.unavailable)
  expect(await buyInAppStore('coins.68', 123)).toBe('failed')
  expect([await signInWithWeChat(), await signInWithApple()]).toEqual([undefined, undefined])
  expect([openPayment.value, openAccountChoice.value, store.mock.calls]).toEqual([undefined, undefined, []])

  place.isWeChat = true
  expect(await keepPayable(ways)).toEqual([{ payType: 4 }, { payType: 7 }])
  vi.stubGlobal('navigator', { share: () => {} })
  expect(await findShareApps()).toEqual(['weixin', 'qq'])
})
