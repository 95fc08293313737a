import type { DrawResult } from './operations'
import type { PageTarget } from '@/platform/pages'

/** Goods are claimed at the mall's checkout, as an order that costs nothing. */
export function claimPage({ prizeId, winRecordId }: Pick<DrawResult, 'prizeId' | 'winRecordId'>): PageTarget {
  return { to: '/pages/my/account-balance/place-order', query: { id: prizeId, isLuckDraw: true, winRecordId } }
}
