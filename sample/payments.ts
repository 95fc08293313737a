import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { Refusal } from './server.ts'

/** An order of any subject, as far as payments concern it. */
interface Payable { orderNo: string, amount: number, isPaid: boolean }

/** The orders that providers may be paid for, by their number. */
const payables = new Map<string, { order: Payable, learner: Learner, setPaid: () => void }>()
let orderCount = 0

export const newOrderNo = () => `${dayjs().format('YYYYMMDDHHmmss')}${String(++orderCount).padStart(4, '0')}`

/** Lets an order be paid. `setPaid` is what happens once the money is there. */
export function awaitPayment(order: Payable, learner: Learner, setPaid: () => void) {
  payables.set(order.orderNo, { order, learner, setPaid })
}

/** Nobody can pay for an order that is cancelled. One that is paid stays. */
export function cancelPayment({ orderNo, isPaid }: Payable) {
  if (isPaid)
    throw new Refusal(1001, '订单已经付款')
  payables.delete(orderNo)
}

function payTypes() {
  return [
    { payType: 2, payTypeName: '微信' },
    { payType: 1, payTypeName: '支付宝' },
    { payType: 4, payTypeName: '荷包' },
  ]
}

export default {
  '/api/course/pay/getPayTypeListV2': payTypes,
  '/api/course/pay/getPayTypeListV3': payTypes,

  '/api/course/pay/getPreOrderInfo': ({ orderNo }, learner) => {
    const payable = payables.get(orderNo)
    if (payable?.learner !== learner)
      throw new Refusal(1001, '没有这个订单')
    const { order, setPaid } = payable
    if (!order.amount)
      setPaid()
    return {
      thirdPartyPayment: order.isPaid ? 1 : 0,
      originPayOrderInfo: `sample-order=${orderNo}`,
      ...Object.fromEntries('appid noncestr partnerid prepayid timestamp sign'.split(' ').map(name => [name, `sample-${name}`])),
      package: `sample-order=${orderNo}`,
    }
  },
  // the providers tell the server what was paid, not the app
  '/api/course/pay/payNotice': ({ orderInfo }) => {
    const payment: string = orderInfo?.package ?? orderInfo
    payables.get(payment.replace('sample-order=', ''))?.setPaid()
  },
} satisfies Endpoints
