import type { Answers, Phone } from './index'
import { Buffer } from 'node:buffer'
import { ask, servers } from './http'
import { Refusal } from './refusal'
import { origin } from './web-view'

const picture = Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64')

/** A picture that the phone's camera has left in a file: Android's stays until somebody deletes it (`createImageFile` in CameraUtils.java). */
export function takePhoto(phone: Phone) {
  const name = `Pictures/JPEG_${phone.files.size}.png`
  const file = `EXTERNAL/${name}`
  phone.files.set(file, picture)
  return { path: `file:///storage/emulated/0/Android/data/app/files/${name}`, webPath: `${origin}/_capacitor_file_/${file}`, format: 'png', saved: false }
}

/** The phone's other apps: what its learner does there goes well, unless a test has another answer. */
export function installApps(phone: Phone): Answers {
  const isIos = phone.os === 'ios'
  return {
    'Camera.getPhoto': () => takePhoto(phone),
    'Media.getAlbumsPath': () => ({ path: '/storage/emulated/0/Pictures' }),

    // CapacitorWechatPlugin.java and .swift
    'CapacitorWechat.initialize': ({ appId, universalLink }) => {
      if (!appId || (isIos && !universalLink))
        throw new Refusal('Missing appId parameter.')
    },
    'CapacitorWechat.isInstalled': () => ({ installed: true }),
    'CapacitorWechat.auth': ({ state }) => ({ code: `new${Date.now()}.1`, state }),
    'CapacitorWechat.sendPaymentRequest': async (order) => {
      if (['partnerId', 'prepayId', 'nonceStr', 'timeStamp', 'package', 'sign'].some(field => !order[field] || typeof order[field] !== 'string'))
        throw new Refusal('Invalid or missing arguments.')
      // WeChat tells the server what was paid
      await ask(phone, { url: `${servers}/sample/course/api/course/pay/payNotice`, method: 'POST', body: Buffer.from(JSON.stringify({ orderInfo: order.package })) })
    },

    // NativePurchasesPlugin.swift, and TransactionHelpers.swift for what a purchase holds
    'NativePurchases.getProducts': ({ productIdentifiers }) => ({ products: productIdentifiers.map((identifier: string) => ({ identifier })) }),
    'NativePurchases.purchaseProduct': ({ productIdentifier, appAccountToken }) => {
      const transactionId = String(Date.now())
      return { transactionId, productIdentifier, appAccountToken: appAccountToken.toUpperCase(), receipt: `receipt-${transactionId}` }
    },
  }
}
