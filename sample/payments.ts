import type { Endpoints } from './server.ts'

export default {
  '/api/course/pay/getPayTypeListV3': () => [
    { payType: 2, payTypeName: '微信' },
    { payType: 1, payTypeName: '支付宝' },
    { payType: 4, payTypeName: '荷包' },
  ],
  '/api/course/pay/cancelOrder': () => true,
} satisfies Endpoints
