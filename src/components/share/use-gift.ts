import type { Id } from '@/common/contents'
import { ref } from 'vue'
import { isSame } from '@/common/contents'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { oneAtATime } from '@/common/taps'
import { check, toast } from '@/platform/dialogs'
import { navigateTo, usePage } from '@/platform/pages'
import { store } from '@/store'

/** The kinds of gifts: a course, the year card, or a place in a class. */
export const giftTypes = { course: 1, yearCard: 2, schoolPlace: 3 } as const

/** A gift that was bought for a friend. */
export interface GiftOrder {
  orderNo: string
  /** The gift's kind, one of `giftTypes`. */
  type: number
  courseId: Id
  title?: string
  photo?: string
  descr?: string
  price?: Id
  /** When and how the gift was paid. */
  addTime?: string
  payName?: string
  /** 0 until the gift is sent to the friend, 1 until the friend has taken it, then 2. */
  isRecieved: number
  /** The friend, and when they took it. */
  alias?: string
  face?: string
  receiveTime?: string
}

/** A gift as the page that sends it to the friend shows it. */
interface Gift {
  type: number
  businessId: Id
  title?: string
  photo?: string
  totalPay?: number
}

/** The order of a gift that is paid, and of which the friend has not been told yet. */
async function findGift({ type, businessId }: Gift) {
  const { records } = await server.getGiveFriendListV2({ token: store.token, pageNo: 1, pageSize: 10 }) ?? {}
  return listOf(records).find(gift => gift.type === type && isSame(gift.courseId, businessId) && gift.isRecieved === 0)?.orderNo
}

/** The way from a gift that is paid to the friend. */
export function useGift(gift: () => Gift) {
  const { page } = usePage()
  const isGiven = ref(false)
  let givenOrder: string | undefined

  const toShare = oneAtATime(async () => {
    const { type, businessId, ...looks } = gift()
    // a reply that was lost has taken the number with it
    givenOrder ??= await findGift({ type, businessId })
    if (page.isVisible && check(givenOrder, '礼物还在准备，请稍后再试'))
      navigateTo('/pages/share/curriculum/curriculum', { type, businessId, orderNo: givenOrder, ...looks })
  })

  /** Notes that the gift is paid, and leads on to the friend. */
  function give(orderNo?: string) {
    isGiven.value = true
    givenOrder = orderNo
    if (page.isVisible)
      toShare()
    else
      toast('礼物买好了，在“我的”里打开“赠送给好友”就能送出')
  }

  return { isGiven, give, toShare }
}
