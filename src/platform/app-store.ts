import type { NativePurchasesPlugin, Transaction } from '@capgo/native-purchases'
import { registerPlugin } from '@capacitor/core'
import { config } from '@/config'
import { isIos, isPhoneApp } from './device'
import { askForOutcome, payCodes } from './payment-outcome'

const Purchases = registerPlugin<NativePurchasesPlugin>('NativePurchases')

/**
 * What somebody has paid for in the App Store. The receipt is the only proof of it, and can be that of other purchases,
 * too: `transactionId` tells them apart. A purchase can come again after it was stored.
 */
export interface StorePurchase {
  transactionId: string
  productId: string
  receipt: string
  /** The learner for whom it was bought. */
  userId?: number
}

/**
 * What was bought, its receipt being stored by then. "waiting" is paid or will be, and is heard of later: a parent has to
 * agree, or the receipt could not be stored.
 */
export type StoreOutcome = StorePurchase | 'cancelled' | 'failed' | 'waiting'

/** Whether coins are bought in the App Store here. */
export const hasAppStore = () => isIos && (isPhoneApp || config.isSample)

let store: (purchase: StorePurchase) => boolean = () => false

/**
 * Sets who stores the receipts, and tells whether that succeeded. Only then does the App Store let go of a purchase:
 * until then it comes again at every start of the app.
 */
export function storePurchases(keep: typeof store) {
  store = keep
  if (isIos && isPhoneApp)
    Purchases.addListener('transactionUpdated', transaction => settle(transaction))
}

async function settle({ transactionId, productIdentifier, receipt, appAccountToken, revocationDate }: Transaction, buyer?: number): Promise<StorePurchase | undefined> {
  const userId = Number(appAccountToken?.replaceAll('-', '')) || buyer
  const purchase = { transactionId, productId: productIdentifier, receipt: receipt!, userId }
  // what was paid back is only to be let go of
  const isStored = !revocationDate && Boolean(receipt) && store(purchase)
  if (isStored || revocationDate)
    await Purchases.acknowledgePurchase({ purchaseToken: transactionId }).catch(({ message }) => console.warn('purchase not finished', message))
  return isStored ? purchase : undefined
}

/** Those of the products that the App Store sells here. */
export async function findStoreProducts(productIdentifiers: string[]): Promise<string[]> {
  if (!isPhoneApp)
    return config.isSample ? productIdentifiers : []
  const { products } = await Purchases.getProducts({ productIdentifiers })
  return products.map(({ identifier }) => identifier)
}

/** Buys one piece for a learner. */
export async function buyInAppStore(productId: string, userId: number): Promise<StoreOutcome> {
  if (!isPhoneApp)
    return buyInBrowser(productId, userId)
  try {
    const purchase = await Purchases.purchaseProduct({ productIdentifier: productId, appAccountToken: toUuid(userId), autoAcknowledgePurchases: false })
    return await settle(purchase, userId) ?? 'waiting'
  }
  catch (error) {
    const { message } = error as Error
    console.warn('nothing bought:', message)
    return message === 'User cancelled' ? 'cancelled' : message === 'Transaction pending' ? 'waiting' : 'failed'
  }
}

/** The App Store keeps a note of whom a purchase is for, in this form only. */
function toUuid(userId: number) {
  return String(userId).padStart(32, '0').replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

async function buyInBrowser(productId: string, userId: number): Promise<StoreOutcome> {
  if (!config.isSample)
    return 'failed'
  const code = await askForOutcome('appleiap')
  if (code !== payCodes.paid && code !== payCodes.paidLate)
    return code === payCodes.cancelled ? 'cancelled' : 'failed'
  const transactionId = String(Date.now())
  const purchase = { transactionId, productId, receipt: `${code === payCodes.paid ? 'receipt' : 'late-receipt'}-${transactionId}`, userId }
  return store(purchase) ? purchase : 'waiting'
}
