import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import { listOf } from '@/common/reply'

/**
 * Loads the pages of a list out of which rows are taken while it is read. The server's pages move up then: what has left the
 * next page that way comes along with it, and no row comes twice. For a `PagedList` that `isUneven`.
 */
export function steadyPages<Row>(ask: (pageNo: number, pageSize: number) => Promise<PageReply<Row> | null>, shownRows: () => Row[], idOf: (row: Row) => Id) {
  let total = 0

  return async (pageNo: number, pageSize: number) => {
    const reply = await ask(pageNo, pageSize)
    const gone = Math.max(0, total - (reply?.total ?? 0))
    const missed = pageNo === 1 ? 0 : Math.min(pageNo - 1, Math.ceil(gone / pageSize))
    const earlier = await Promise.all(Array.from({ length: missed }, (_, index) => ask(pageNo - missed + index, pageSize)))

    const known = new Set(pageNo === 1 ? [] : shownRows().map(idOf))
    const records = [...earlier, reply].flatMap(page => listOf(page?.records)).filter((row) => {
      const isNew = !known.has(idOf(row))
      known.add(idOf(row))
      return isNew
    })
    total = reply?.total ?? 0
    const isLast = (reply?.records?.length ?? 0) < pageSize || pageNo === reply?.pages
    return { records, pages: isLast ? pageNo : pageNo + 1 }
  }
}
