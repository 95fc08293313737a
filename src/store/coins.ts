import { toast } from '@/platform/dialogs'
import { request } from '@/platform/http'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '.'

export type CoinTask = 'first_login' | 'watch_video' | 'read_article' | 'share_article' | 'like_comment' | 'comment_like_gt_10'

export interface RewardRequest {
  taskType: CoinTask
  /** The lesson, article or comment it is for. */
  id?: string | number
  /** Asks for the grant that follows a liked comment, too. */
  isLikeGt?: 0 | 1
  /** Storage key of the daily counter that asks. */
  name?: string
}

/** One second below the daily goal, so that a failed grant is asked for again soon. */
const askAgainAt: Partial<Record<CoinTask, number>> = { watch_video: 1799, read_article: 299 }

/** Asks the user server for the coins of a finished task and shows what it says. */
export async function actionRewardCoin({ taskType, id, isLikeGt, name }: RewardRequest): Promise<void> {
  try {
    const { data: reply } = await request({
      method: 'POST',
      url: `${store.baseUrl}/api/coinTaskNew/actionRewardCoin`,
      data: { businessId: id || 0, taskType, token: store.token },
    })
    if (isLikeGt === 1)
      actionRewardCoin({ id, taskType: 'comment_like_gt_10' })
    if (typeof reply?.data === 'string')
      toast(reply.data)
  }
  catch {
    const seconds = askAgainAt[taskType]
    if (seconds && name)
      setStorage(name, { ...getStorage<object>(name), time: seconds })
    if (taskType === 'first_login')
      store.vuex_openAppSendCoin = false
  }
}
