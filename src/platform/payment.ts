import { Capacitor, ExceptionCode, registerPlugin } from '@capacitor/core'
import { config } from '@/config'
import { isInWeChat, isPhoneApp } from './device'
import { request as send } from './http'
import { askForOutcome, payCodes } from './payment-outcome'

export type PaymentProvider = 'alipay' | 'wxpay' | 'baidu'

/** The payment parameters for the provider, signed by the server. */
export interface PaymentRequest {
  provider?: PaymentProvider
  orderInfo?: unknown
  /** The mini-program form has no order information, but the fields below. */
  [field: string]: unknown
}

/** Pays with Alipay and Baidu, if the phone app was built with a module for them. */
const Payment = registerPlugin<{ requestPayment: (request: PaymentRequest) => Promise<unknown> }>('Payment')

/** Whether the provider's app can be opened from here. */
export async function canPayWith(provider: PaymentProvider): Promise<boolean> {
  if (!isPhoneApp)
    return config.isSample
  return provider === 'wxpay' ? (await import('./wechat')).hasWeChat() : Capacitor.isPluginAvailable('Payment')
}

/** Starts the payment and returns its result code. */
export async function requestPayment(request: PaymentRequest): Promise<number> {
  if (!request.provider)
    return payCodes.unavailable
  if (!isPhoneApp)
    return config.isSample ? standIn(request.provider, request.orderInfo) : payCodes.unavailable
  try {
    if (request.provider === 'wxpay' && request.orderInfo)
      await (await import('./wechat')).payInWeChat(request.orderInfo as Record<string, unknown>)
    else
      await Payment.requestPayment(request)
    return payCodes.paid
  }
  catch (error) {
    const { code, message } = error as { code?: string, message?: string }
    if (message?.startsWith('User cancelled'))
      return payCodes.cancelled
    // phones return numbers as texts
    return code === ExceptionCode.Unimplemented ? payCodes.unavailable : Number(code) || payCodes.failed
  }
}

/** Whether a web page can ask WeChat for a payment. */
export const canPayInWeChat = () => !isPhoneApp && (config.isSample || isInWeChat())

interface WeChatBridge {
  invoke: (name: string, order: object, answer: (result: { err_msg: string }) => void) => void
}

/** In WeChat's own browser, payments go through its bridge, which may load later than the page. */
export async function requestWeChatPayment(order: Record<string, unknown>): Promise<number> {
  if (!isInWeChat())
    return requestPayment({ provider: 'wxpay', orderInfo: order })
  const scope = globalThis as { WeixinJSBridge?: WeChatBridge }
  if (!scope.WeixinJSBridge)
    await new Promise(resolve => document.addEventListener('WeixinJSBridgeReady', resolve, { once: true }))
  // iPhones refuse a time that is a number
  const sent = { ...order, timeStamp: String(order.timeStamp) }
  return new Promise(resolve => scope.WeixinJSBridge!.invoke('getBrandWCPayRequest', sent, ({ err_msg }) => {
    const outcome = String(err_msg).split(':').at(-1)
    resolve(outcome === 'ok' ? payCodes.paid : outcome === 'cancel' ? payCodes.cancelled : payCodes.failed)
  }))
}

async function standIn(provider: PaymentProvider, orderInfo: unknown) {
  const code = await askForOutcome(provider)
  if (code === payCodes.paid)
    await send({ method: 'POST', url: config.payNoticeUrl, data: { orderInfo } }).catch(() => {})
  return code
}
