import type { PurchaseName } from '@/store/sales/sellers'
import { useDraft } from '@/common/draft'
import { onUnload, usePage } from '@/platform/pages'
import { isJustPaid, lastPurchase } from '@/store/sales/purchases'

/**
 * Keeps what the learner chooses for an order until it is paid: over a reload or a new sign-in, and when the phone ends
 * the app while they pay. `before` is the choice so far. The learner begins anew once they have left the page that the
 * choice belongs to: that of the order, unless another is named.
 */
export function useChoice<Choice>(goods: PurchaseName, name: string, { openedAt } = usePage().page) {
  const draft = useDraft(`${name}-${goods}`, { isPersonal: true })
  const last = lastPurchase(goods)
  const kept: { openedAt?: number, choice?: Choice } = JSON.parse(draft.value || '{}')
  const isSameOrder = kept.openedAt === openedAt || (last && last.state !== 'paid')
  onUnload(() => isJustPaid(goods) && (draft.value = ''))

  return {
    before: isSameOrder ? kept.choice : undefined,
    keep: (choice: Choice) => void (draft.value = JSON.stringify({ openedAt, choice })),
  }
}
