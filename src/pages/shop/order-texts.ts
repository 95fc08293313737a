import type { MallOrder } from '@/store/operations'

/** Only courses that the order names can be opened. */
export const isCourse = ({ type, sourceid }: MallOrder) => type === 2 && Boolean(sourceid)

/** Where an order stands. Nothing is said of one that is not paid. */
export function stateOf({ type, status, refundStatus, expressNo }: MallOrder): string {
  if (refundStatus === 2)
    return '已退费'
  if (status !== 20)
    return ''
  return type === 1 ? expressNo ? '已发货' : '等待发货' : type === 2 ? '交易成功' : ''
}

/** What one piece costs, what all of them do, and what was paid. */
export function amountsOf({ paymentType, unitPrice, tongBaoNum, num, totalPrice, formatOffsetMoney, formatRealPrice, coinNum }: MallOrder) {
  const offset = paymentType === 1 && Number(formatOffsetMoney) > 0 ? `（青穹通宝抵现￥${formatOffsetMoney})` : ''
  switch (paymentType) {
    case 2: return { unit: `${unitPrice}通宝×${num}`, total: `商品总价:通宝${totalPrice}`, paid: `通宝${coinNum}` }
    case 3: return { unit: `￥${unitPrice}+${tongBaoNum}通宝×${num}`, total: `商品总价:￥${totalPrice}+${coinNum}通宝`, paid: `￥${formatRealPrice}+${coinNum}通宝` }
    default: return { unit: `￥${unitPrice}×${num}`, total: `商品总价:￥${totalPrice}${offset}`, paid: `￥${formatRealPrice}` }
  }
}
