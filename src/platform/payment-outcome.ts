import type { PaymentProvider } from './payment'
import { shallowRef } from 'vue'

/**
 * The result codes of a payment. Phones may return further codes of the provider; only 0 means paid. `paidLate` is for
 * the browser's App Store alone: servers do not know of the payment at first.
 */
export const payCodes = { paid: 0, failed: -1, unavailable: -3, cancelled: -100, paidLate: -200 } as const

/** A browser has no payment app: with the sample servers, the learner chooses the result in a dialog, `app-payment.vue`. */
export const openPayment = shallowRef<{ provider: PaymentProvider | 'appleiap', end: (code: number) => void }>()

export function askForOutcome(provider: PaymentProvider | 'appleiap'): Promise<number> {
  openPayment.value?.end(payCodes.cancelled)
  return new Promise((resolve) => {
    openPayment.value = {
      provider,
      end(code) {
        openPayment.value = undefined
        resolve(code)
      },
    }
  })
}
