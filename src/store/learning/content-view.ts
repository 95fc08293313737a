import type { Id } from '@/common/contents'
import { server } from '@/common/server'
import { isIos } from '@/platform/device'
import { store } from '@/store'
import { readDeviceId } from '@/store/account/session'
import { learner } from './records'

interface Viewed { courseId: Id, materialId: Id, conId: Id, conType: number }

/** Views are counted by kind; these kinds of album items count as the same kind outside albums. */
const singles: Record<number, number> = { 6: 5, 7: 3, 8: 0 }

/** Counts a view of a lesson. */
export async function courseContentViewAdd({ conType, ...viewed }: Viewed, operation: 'courseContentViewAdd' | 'albumContentViewAdd' = 'courseContentViewAdd') {
  await server[operation]({
    userId: learner().userId,
    appKey: store.vuex_appkey,
    ...viewed,
    conType: singles[conType] ?? conType,
    deviceId: await readDeviceId(),
    deviceType: isIos ? 0 : 1,
  }, { isDirect: true, says: 'nothing' }).catch(() => {})
}
