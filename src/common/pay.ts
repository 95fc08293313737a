import type { PaymentRequest } from '@/platform/payment'
import { payCodes, requestPayment, requestWeChatPayment } from '@/platform/payment'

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

/** Pays an order through WeChat or Alipay. Shows no message, and never rejects. */
export async function setPay({ payType, data }: PayRequest): Promise<PayResult> {
  const code = payType === 7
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
