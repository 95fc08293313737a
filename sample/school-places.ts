import type { Endpoints, Learner } from './server.ts'
import { difference } from '../src/common/price.ts'
import { paged, picture, Refusal } from './server.ts'

/** The classes of the private school in which a place can be bought. `campId` is the class itself, and `page` leads to it. */
const places = [
  { id: 1, campId: 21, page: '/pages/find/article?articleid=2100', trainingCampName: '《伤寒论》六经研读班', materialCount: 22, price: 1980, recommendPrice: 200, specialPrice: 300, giftName: '《伤寒论》竖排抄写本' },
  { id: 2, campId: 22, page: '/pages/training-camp/detail?trainingCampId=22', trainingCampName: '经络腧穴跟练班', materialCount: 14, price: 98, recommendPrice: 10, specialPrice: 20 },
]

/** A former student's code, for whoever they recommend the school to. */
export const referralCode = 'QX2019'

export function findPlace(id: unknown) {
  const place = places.find(place => place.id === Number(id))
  if (!place)
    throw new Refusal(1001, '没有找到这个班')
  return place
}

/** The classes that the learner has a place in. */
export const placesOf = (learner: Learner): number[] => learner.places ??= []

/** Whether the learner has a place in the class that this camp is. */
export const isClassOf = (learner: Learner, campId: number) => places.some(place => place.campId === campId && placesOf(learner).includes(place.id))

/** Learners who have been in another class pay less. Everybody else can be recommended. */
export function offerOf(id: unknown, learner: Learner, code = '') {
  const { price, recommendPrice, specialPrice } = findPlace(id)
  const isAlumna = placesOf(learner).some(place => place !== Number(id))
  const alumniReferralPrice = !isAlumna && code === referralCode ? recommendPrice : 0
  return { price, payPrice: difference(price, isAlumna ? specialPrice : alumniReferralPrice), isAlumna: Number(isAlumna), alumniReferralPrice }
}

export default {
  '/api/course/v3/getSendPrivateSchoolList': page => paged(places.map(({ id, trainingCampName, price }) => ({ id, activityTheme: trainingCampName, listCover: picture(trainingCampName), price })), page),
  '/api/privateSchool/prePayPrivateSchool': ({ token, trainingCampId }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    const { id, campId, page, giftName, ...place } = findPlace(trainingCampId)
    return {
      ...place,
      ...offerOf(id, learner),
      listCover: picture(place.trainingCampName),
      isGift: giftName ? 1 : 0,
      giftName,
      giftImage: giftName && picture(giftName, 160, 160),
    }
  },
  '/api/privateSchool/checkReferralCode': ({ trainingCampId, referralCode: code }, learner) => {
    if (code !== referralCode) {
      console.info(`sample: the referral code is ${referralCode}`)
      throw new Refusal(652, '推荐码不存在')
    }
    const { price, payPrice, alumniReferralPrice } = offerOf(trainingCampId, learner, code)
    return { price, payPrice, alumniReferralPrice }
  },
} satisfies Endpoints
