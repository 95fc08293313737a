import type { Endpoints } from './server.ts'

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
} satisfies Endpoints
