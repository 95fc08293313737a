import { ExceptionCode, registerPlugin } from '@capacitor/core'
import { shallowRef } from 'vue'
import { config } from '@/config'
import { isInWeChat, isPhoneApp } from './device'
import { request as send } from './http'

export type PaymentProvider = 'alipay' | 'wxpay' | 'baidu'

/** The payment parameters for the provider, signed by the server. */
export interface PaymentRequest {
  provider?: PaymentProvider
  orderInfo?: unknown
  /** The mini-program form has no order information, but the fields below. */
  [field: string]: unknown
}

/** The result codes of a payment. Phones may return further codes of the provider; only 0 means paid. */
export const payCodes = { paid: 0, failed: -1, unavailable: -3, cancelled: -100 } as const

const Payment = registerPlugin<{ requestPayment: (request: PaymentRequest) => Promise<unknown> }>('Payment')

/** Starts the payment and returns its result code. */
export async function requestPayment(request: PaymentRequest): Promise<number> {
  if (!request.provider)
    return payCodes.unavailable
  if (!isPhoneApp)
    return standIn(request.provider, request.orderInfo)
  try {
    await Payment.requestPayment(request)
    return payCodes.paid
  }
  catch (error) {
    const { code } = error as { code?: string }
    // phones return numbers as texts
    return code === ExceptionCode.Unimplemented ? payCodes.unavailable : Number(code) || payCodes.failed
  }
}

interface WeChatBridge {
  invoke: (name: string, order: object, answer: (result: { err_msg: string }) => void) => void
}

/** In WeChat's own browser, payments go through its bridge, which may load later than the page. */
export async function requestWeChatPayment(order: object): Promise<number> {
  if (!isInWeChat())
    return requestPayment({ provider: 'wxpay', orderInfo: order })
  const scope = globalThis as { WeixinJSBridge?: WeChatBridge }
  if (!scope.WeixinJSBridge)
    await new Promise(resolve => document.addEventListener('WeixinJSBridgeReady', resolve, { once: true }))
  return new Promise(resolve => scope.WeixinJSBridge!.invoke('getBrandWCPayRequest', order, ({ err_msg }) => {
    const outcome = String(err_msg).split(':').at(-1)
    resolve(outcome === 'ok' ? payCodes.paid : outcome === 'cancel' ? payCodes.cancelled : payCodes.failed)
  }))
}

/** A browser has no payment app: the learner chooses the result in a dialog, `app-payment.vue`. */
export const openPayment = shallowRef<{ provider: PaymentProvider, end: (code: number) => void }>()

async function standIn(provider: PaymentProvider, orderInfo: unknown) {
  const code = await askForOutcome(provider)
  if (code === payCodes.paid)
    await send({ method: 'POST', url: config.payNoticeUrl, data: { orderInfo } }).catch(() => {})
  return code
}

function askForOutcome(provider: PaymentProvider): Promise<number> {
  openPayment.value?.end(payCodes.cancelled)
  return new Promise((resolve) => {
    openPayment.value = {
      provider,
      end(code) {
        openPayment.value = undefined
        resolve(code)
      },
    }
  })
}
