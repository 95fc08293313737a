import { MD5 } from 'crypto-es'
import dayjs from 'dayjs'
import { request } from '@/platform/http'
import { store } from '.'

/** Has the server cancel an order whose payment failed or was called off. */
export async function cancelOrder(orderNo: string) {
  const curTime = dayjs().format('YYYYMMDDHHmmss')
  const sign = MD5(orderNo + curTime + store.vuex_sign).toString()
  try {
    await request({
      method: 'POST',
      url: `${store.shareCourseUrl}/api/course/pay/cancelOrder`,
      data: { token: store.token, orderNo, sign, curTime },
    })
  }
  catch (error) {
    console.warn('order not cancelled', (error as Error).message)
  }
}
