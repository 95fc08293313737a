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
  /** 1 has been in the school before. */
  isAlumna?: number
  /** What somebody saves whom a former student recommends, and what this learner does save so. */
  recommendPrice?: number | null
  alumniReferralPrice?: number | null
  /** What a former student saves. */
  specialPrice?: number | null
}

/** The code of the former student who recommends the school, as it was last sent. */
export interface Referral { code: string, isKnown: boolean }
