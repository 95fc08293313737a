import type { Id } from '@/common/contents'
import type { Mark } from '@/common/taps'

interface Marking { token: string, conId: Id, conType: Id, status: Mark }

declare module '@/common/server' {
  interface Operations {
    dealCollect: [Marking, { isCollect: Mark, totalCollect: number }]
    dealFavour: [Marking, { isFavour: Mark, totalFavour: number }]
    /** Without an `id` it begins, with the one that came then it ends. */
    contentViewRecord: [Record<string, unknown>, { id: Id }]
  }
}
