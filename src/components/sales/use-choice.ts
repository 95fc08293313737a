import type { PurchaseName } from '@/store/sales/sellers'
import { useDraft } from '@/common/draft'
import { usePage } from '@/platform/pages'
import { lastPurchase } from '@/store/sales/purchases'

/**
 * Keeps what the learner chooses for an order over a reload, and when the phone ends the app while they pay. `before` is
 * the choice from then. A page that is opened for another order begins anew.
 */
export function useChoice<Choice>(goods: PurchaseName, name: string) {
  const { page } = usePage()
  const draft = useDraft(`${name}-${goods}`, { isPersonal: true })
  const last = lastPurchase(goods)
  const isInterrupted = page.isRestored || (last && last.state !== 'paid')
  const before: Choice | undefined = isInterrupted && draft.value ? JSON.parse(draft.value) : undefined

  return { before, keep: (choice: Choice) => void (draft.value = JSON.stringify(choice)) }
}
