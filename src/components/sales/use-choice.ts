import type { PurchaseName } from '@/store/sales/sellers'
import { useDraft } from '@/common/draft'
import { usePage } from '@/platform/pages'
import { lastPurchase } from '@/store/sales/purchases'

/**
 * Keeps what the learner chooses for an order over a reload or a new sign-in, and when the phone ends the app while they
 * pay. `before` is the choice from then. A page that is opened for another order begins anew.
 */
export function useChoice<Choice>(goods: PurchaseName, name: string) {
  const { openedAt } = usePage().page
  const draft = useDraft(`${name}-${goods}`, { isPersonal: true })
  const last = lastPurchase(goods)
  const kept: { openedAt?: number, choice?: Choice } = JSON.parse(draft.value || '{}')
  const isSameOrder = kept.openedAt === openedAt || (last && last.state !== 'paid')

  return {
    before: isSameOrder ? kept.choice : undefined,
    keep: (choice: Choice) => void (draft.value = JSON.stringify({ openedAt, choice })),
  }
}
