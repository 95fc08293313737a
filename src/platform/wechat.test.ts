import type { CapacitorWechatPlugin } from '@capgo/capacitor-wechat'
import type { ShareCard } from './sharing'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { config } from '@/config'
import { canPayWith, requestPayment } from './payment'
import { findShareApps, share } from './sharing'
import { canSignInWithWeChat, signInWithWeChat } from './sign-in'

// a phone whose plugin answers as its documentation says
const phone = vi.hoisted(() => ({ isPhoneApp: true, isIos: false }))
const weChat = vi.hoisted(() => ({
  initialize: vi.fn<CapacitorWechatPlugin['initialize']>(),
  isInstalled: vi.fn<CapacitorWechatPlugin['isInstalled']>(),
  auth: vi.fn<CapacitorWechatPlugin['auth']>(),
  share: vi.fn<CapacitorWechatPlugin['share']>(),
  sendPaymentRequest: vi.fn<CapacitorWechatPlugin['sendPaymentRequest']>(),
}))
vi.mock('./device', () => phone)
vi.mock('@capacitor/app', () => ({ App: { addListener: async () => ({ remove() {} }) } }))
vi.mock('@capacitor/core', () => ({ ExceptionCode: { Unimplemented: 'UNIMPLEMENTED' }, Capacitor: { isPluginAvailable: () => false }, registerPlugin: () => weChat }))

// Android gives WeChat's code along, iPhones do not
const cancellations = [
  Object.assign(new Error('User cancelled'), { code: '-2' }),
  new Error('User cancelled the WeChat operation.'),
]

const card: ShareCard = { provider: 'weixin', scene: 'WXSceneSession', form: 0, link: 'https://example.com/a', title: '桂枝汤', summary: '调和营卫', picture: 'https://example.com/a.png' }
const orderInfo = { appid: 'wx12', noncestr: 'n1', package: 'Sign=WXPay', partnerid: 'p1', prepayid: 'pre1', timestamp: 1700000000, sign: 's1' }

beforeEach(() => {
  vi.resetAllMocks()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false }))
  phone.isIos = false
  Object.assign(config, { wechatMobileAppId: 'wx12', wechatUniversalLink: '' })
  weChat.isInstalled.mockResolvedValue({ installed: true })
  weChat.auth.mockImplementation(async ({ state }) => ({ code: 'c1', state }))
})
afterEach(() => vi.unstubAllGlobals())

it.each([
  { appId: 'wx12', isOffered: true },
  { appId: '', isOffered: false },
  { appId: 'wx12', isInstalled: false, isOffered: false },
  { appId: 'wx12', isIos: true, isOffered: false },
  { appId: 'wx12', isIos: true, link: 'https://example.com/app/', isOffered: true },
])('is offered only where it works: %o', async ({ appId, isIos = false, link = '', isInstalled = true, isOffered }) => {
  phone.isIos = isIos
  Object.assign(config, { wechatMobileAppId: appId, wechatUniversalLink: link })
  weChat.isInstalled.mockResolvedValue({ installed: isInstalled })
  expect(await canSignInWithWeChat()).toBe(isOffered)
  expect(await findShareApps()).toEqual(isOffered ? ['weixin'] : [])
  expect(await canPayWith('wxpay')).toBe(isOffered)
  // an iPhone's app would end here without a link
  expect(weChat.initialize.mock.calls.every(([given]) => given.appId && (!isIos || given.universalLink))).toBe(true)
})

it('signs in with a code for this very question', async () => {
  expect(await signInWithWeChat()).toEqual({ code: 'c1', appid: 'wx12' })
  weChat.auth.mockResolvedValueOnce({ code: 'c2', state: 'another' })
  expect(await signInWithWeChat()).toBeUndefined()
  for (const cancelled of cancellations) {
    weChat.auth.mockRejectedValueOnce(cancelled)
    expect(await signInWithWeChat()).toBeUndefined()
  }
})

it('does not wait for ever for somebody who came back by the home screen', async () => {
  vi.useFakeTimers()
  weChat.auth.mockReturnValue(new Promise(() => {}))
  const answer = signInWithWeChat()
  await vi.waitFor(() => expect(weChat.auth).toHaveBeenCalled())
  for (const hidden of [true, false]) {
    Object.assign(document, { hidden })
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await vi.advanceTimersByTimeAsync(3000)
  expect(await answer).toBeUndefined()
  vi.useRealTimers()
})

it('shares a card to a chat and to the timeline, without a picture that does not load', async () => {
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new Error('offline')))
  expect(await share(card)).toBe(true)
  expect(await share({ ...card, scene: 'WXSenceTimeline', summary: '长'.repeat(2000) })).toBe(true)
  expect(weChat.share.mock.calls).toEqual([
    [{ type: 'link', scene: 0, link: card.link, title: card.title, description: card.summary, thumbUrl: undefined }],
    [expect.objectContaining({ scene: 1, description: '长'.repeat(300) })],
  ])
  weChat.share.mockRejectedValue(cancellations[0])
  expect(await share(card)).toBe(false)
})

it('pays with the signed fields, and tells a cancelled payment from a refused one', async () => {
  const pay = () => requestPayment({ provider: 'wxpay', orderInfo })
  expect(await pay()).toBe(0)
  expect(weChat.sendPaymentRequest).toHaveBeenCalledWith({ partnerId: 'p1', prepayId: 'pre1', nonceStr: 'n1', timeStamp: '1700000000', package: 'Sign=WXPay', sign: 's1' })
  for (const [error, code] of [
    ...cancellations.map(error => [error, -100] as const),
    [Object.assign(new Error('WeChat error (-1)'), { code: '-1' }), -1],
    [new Error('WeChat is not installed on this device.'), -1],
  ] as const) {
    weChat.sendPaymentRequest.mockRejectedValueOnce(error)
    expect(await pay()).toBe(code)
  }
})
