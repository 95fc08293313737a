import type { PaymentRequest } from '@/platform/payment'
import { config } from '@/config'
import { isPhoneApp } from '@/platform/device'
import { canPayInWeChat, canPayWith, requestPayment, requestWeChatPayment } from '@/platform/payment'
import { payCodes } from '@/platform/payment-outcome'

/** The payment parameters of an order, as `getPreOrderInfo` gives them. */
export type PreOrderInfo = Record<string, unknown>

export interface PayRequest {
  /** As chosen in the pay popup. */
  payType: number | 'smallPay' | 'baidu'
  data: PreOrderInfo
}

export interface PayResult {
  success: boolean
  /** The error code, under both names that pages use; -100 when the learner cancelled. */
  data: { code: number, errCode: number }
}

/** WeChat Pay inside WeChat's own browser. */
const weChatBrowser = 7

/** Whether a way to pay works here. Those that are missing are unknown to the app, and so is how to pay by them. */
const works: Record<number, () => boolean | Promise<boolean>> = {
  1: () => canPayWith('alipay'),
  2: () => canPayWith('wxpay'),
  // the purse
  4: () => true,
  [weChatBrowser]: canPayInWeChat,
}

/** Leaves out the ways to pay that do not work here. */
export async function keepPayable<Method extends { payType: number }>(methods: Method[]): Promise<Method[]> {
  const checks = await Promise.all(methods.map(({ payType }) => works[payType]?.()))
  return methods.filter((_, index) => checks[index])
}

/** What learners read where no way to pay is left. */
export const noneToPay = isPhoneApp || config.isSample ? '暂时没有可用的支付方式' : '浏览器里没有可用的支付方式，请在青穹中医App里付款'

/** Pays an order through WeChat or Alipay. Shows no message, and never rejects. */
export async function setPay({ payType, data }: PayRequest): Promise<PayResult> {
  const code = payType === weChatBrowser
    ? await requestWeChatPayment(pick(data, 'appId', 'timeStamp', 'nonceStr', 'package', 'signType', 'paySign'))
    : await requestPayment(toRequest(payType, data))
  const success = code === payCodes.paid
  // never log the signed parameters
  console.info('payment by', payType, success ? 'succeeded' : `ended with ${code}`)
  return { success, data: { code, errCode: code } }
}

function toRequest(payType: PayRequest['payType'], data: PreOrderInfo): PaymentRequest {
  switch (payType) {
    case 1:
      return { provider: 'alipay', orderInfo: data.originPayOrderInfo }
    case 2:
      return { provider: 'wxpay', orderInfo: pick(data, 'appid', 'noncestr', 'package', 'partnerid', 'prepayid', 'timestamp', 'sign') }
    case 'smallPay':
      return { provider: 'wxpay', ...pick(data, 'timeStamp', 'nonceStr', 'package'), signType: 'MD5', paySign: data.sign }
    case 'baidu':
      return { provider: 'baidu', orderInfo: data }
    default:
      return {}
  }
}

function pick(data: PreOrderInfo, ...names: string[]) {
  return Object.fromEntries(names.map(name => [name, data[name]]))
}
