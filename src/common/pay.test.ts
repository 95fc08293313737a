import type { PayRequest } from './pay'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { config } from '@/config'
import { keepPayable, setPay } from './pay'

// simulates a phone; each test sets the answer of its payment plugins
const { plugin, nativePromise } = vi.hoisted(() => {
  const plugin = { name: 'Payment', methods: [{ name: 'requestPayment', rtype: 'promise' }] }
  const weChat = { name: 'CapacitorWechat', methods: ['initialize', 'isInstalled', 'sendPaymentRequest'].map(name => ({ name, rtype: 'promise' })) }
  const nativePromise = vi.fn()
  Object.assign(globalThis, { androidBridge: {}, Capacitor: { PluginHeaders: [plugin, weChat], nativePromise } })
  return { plugin, nativePromise }
})

const order = {
  originPayOrderInfo: 'app_id=1&sign=a%2Bb',
  appid: 'wx1',
  noncestr: 'n1',
  partnerid: 'p1',
  prepayid: 'pre1',
  timestamp: '1',
  sign: 's1',
  package: 'Sign=WXPay',
  appId: 'wx7',
  timeStamp: '7',
  nonceStr: 'n7',
  signType: 'RSA',
  paySign: 's7',
  thirdPartyPayment: 0,
}

const log = vi.spyOn(console, 'info').mockImplementation(() => {})

beforeEach(() => {
  vi.clearAllMocks()
  nativePromise.mockResolvedValue({})
  config.wechatMobileAppId = 'wx1'
})

afterEach(() => {
  // only the method and the outcome are logged
  expect(log.mock.calls.flat().join(' ')).not.toMatch(/wx|s1|s7|sign|WXPay/)
  vi.unstubAllGlobals()
})

it.each<[PayRequest['payType'], object]>([
  [1, { provider: 'alipay', orderInfo: 'app_id=1&sign=a%2Bb' }],
  ['smallPay', { provider: 'wxpay', timeStamp: '7', nonceStr: 'n7', package: 'Sign=WXPay', signType: 'MD5', paySign: 's1' }],
  ['baidu', { provider: 'baidu', orderInfo: order }],
])('asks the phone to pay by %s', async (payType, request) => {
  await expect(setPay({ payType, data: order })).resolves.toMatchObject({ success: true })
  expect(nativePromise.mock.calls).toEqual([['Payment', 'requestPayment', request]])
})

it('asks WeChat to pay, and offers only what this phone can open', async () => {
  const offered = async () => (await keepPayable([1, 2, 4, 7, 9].map(payType => ({ payType })))).map(({ payType }) => payType)
  await expect(setPay({ payType: 2, data: order })).resolves.toMatchObject({ success: true })
  expect(nativePromise.mock.lastCall).toEqual(['CapacitorWechat', 'sendPaymentRequest', { partnerId: 'p1', prepayId: 'pre1', nonceStr: 'n1', timeStamp: '1', package: 'Sign=WXPay', sign: 's1' }])
  nativePromise.mockResolvedValue({ installed: true })
  expect(await offered()).toEqual([1, 2, 4])
  config.wechatMobileAppId = ''
  expect(await offered()).toEqual([1, 4])
})

it.each([
  ['-100', -100],
  ['6001', 6001],
  // a failure must never count as paid
  ['0', -1],
  [undefined, -1],
])('a phone that fails with the code %s ends the payment with %d', async (given, code) => {
  nativePromise.mockRejectedValue(Object.assign(new Error('sign=s1'), { code: given }))
  await expect(setPay({ payType: 1, data: order })).resolves.toEqual({ success: false, data: { code, errCode: code } })
})

it('fails where no provider or no payment plugin is there', async () => {
  const unavailable = { success: false, data: { code: -3, errCode: -3 } }
  await expect(setPay({ payType: 4, data: order })).resolves.toEqual(unavailable)
  const methods = plugin.methods.splice(0)
  await expect(setPay({ payType: 1, data: order })).resolves.toEqual(unavailable)
  plugin.methods.push(...methods)
  expect(nativePromise).not.toHaveBeenCalled()
})

it.each([
  ['get_brand_wcpay_request:ok', true, 0],
  ['get_brand_wcpay_request:cancel', false, -100],
  ['get_brand_wcpay_request:fail', false, -1],
])('in WeChat\'s browser "%s" becomes a result, also when the bridge comes late', async (err_msg, success, code) => {
  const invoke = vi.fn((_name, _order, answer) => answer({ err_msg }))
  const document = new EventTarget()
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 MicroMessenger/8.0' })
  vi.stubGlobal('document', document)
  const result = setPay({ payType: 7, data: { ...order, timeStamp: 7 } })
  vi.stubGlobal('WeixinJSBridge', { invoke })
  document.dispatchEvent(new Event('WeixinJSBridgeReady'))

  await expect(result).resolves.toEqual({ success, data: { code, errCode: code } })
  expect(invoke.mock.calls.map(([name, sent]) => [name, sent])).toEqual([
    ['getBrandWCPayRequest', { appId: 'wx7', timeStamp: '7', nonceStr: 'n7', package: 'Sign=WXPay', signType: 'RSA', paySign: 's7' }],
  ])
})
