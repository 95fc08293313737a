import { shallowRef } from 'vue'
import { agreePrivacy, isPrivacyAgreed } from '@/store/launch'

/** The question whether the learner agrees to the privacy policy; `app-consent.vue` shows it. */
export const openConsent = shallowRef<{ id: number, answer: (isAgreed: boolean) => void }>()
let lastQuestion = 0
let asked: Promise<boolean> | undefined

async function ask() {
  const isAgreed = await new Promise<boolean>(answer => (openConsent.value = { id: ++lastQuestion, answer }))
  if (isAgreed)
    agreePrivacy()
  asked = undefined
  return isAgreed
}

/** Asks for consent where something cannot go on without it. All who wait get the same answer. */
export async function askConsent(): Promise<boolean> {
  return isPrivacyAgreed() || (asked ??= ask())
}
