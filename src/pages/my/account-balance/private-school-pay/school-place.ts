import { computed, ref, watch } from 'vue'
import { useDraft } from '@/common/draft'
import { ReplyCode, replyOf } from '@/common/reply'
import { server } from '@/common/server'
import { useLoad } from '@/components/page/use-load'
import { store } from '@/store'

/** A place in a class of the private school, as it is offered to this learner. */
export interface SchoolPlaceOffer {
  trainingCampName: string
  listCover: string
  /** The full price, and what is to be paid of it. */
  price: number
  payPrice: number
  /** 1 sends a gift along. */
  isGift?: number
  giftImage?: string
  giftName?: string
  /** 1 when the learner has been in the school before. */
  isAlumna?: number
  /** The discount for a learner whom a former student recommends, and as much of it as this learner has. */
  recommendPrice?: number | null
  alumniReferralPrice?: number | null
  /** The discount for a former student. */
  specialPrice?: number | null
}

/** The code of the former student who recommends the school, as it was last sent. */
export interface Referral {
  code: string
  /** The price of the place with this code. Missing when nobody has this code. */
  prices?: Pick<SchoolPlaceOffer, 'price' | 'payPrice' | 'alumniReferralPrice'>
}

/** Whether a former student's code lowers the price. */
export const canBeReferred = ({ isAlumna, recommendPrice }: SchoolPlaceOffer) => isAlumna === 0 && Boolean(recommendPrice)

/** Looks a code up. Undefined when the server says neither yes nor no; then the learner has been told. */
export async function findReferral(trainingCampId: string, code: string): Promise<Referral | undefined> {
  const reply = await replyOf(server.checkReferralCode({ trainingCampId, token: store.token, referralCode: code }))
  if (reply?.code === ReplyCode.referralUnknown)
    return { code }
  if (reply?.code !== ReplyCode.success || !reply.data)
    return undefined
  const { price, payPrice, alumniReferralPrice } = reply.data
  return { code, prices: { price, payPrice, alumniReferralPrice } }
}

/** The price of the place for this learner, with the code that they have entered. */
export function useOffer(trainingCampId: string) {
  const referral = ref<Referral>()
  /** The code that was accepted. The phone may end the app while the learner pays elsewhere. */
  const code = useDraft(`school-referral-${trainingCampId}`, { isPersonal: true })
  watch(referral, found => found && (code.value = found.prices ? found.code : ''))

  const offer = useLoad(async () => {
    const place = await server.prePayPrivateSchool({ token: store.token, trainingCampId })
    // a place whose price is missing isn't free
    if (place?.payPrice == null)
      return null
    // looking the code up gives the new price, too
    if (code.value)
      referral.value = canBeReferred(place) ? await findReferral(trainingCampId, code.value) : undefined
    return place
  }, { isImmediate: Boolean(trainingCampId) })
  const payPrice = computed(() => referral.value?.prices?.payPrice ?? offer.data?.payPrice)

  return { offer, referral, code, payPrice }
}
