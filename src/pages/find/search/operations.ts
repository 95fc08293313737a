import type { FoundContent } from './results'
import type { SouSouEntry } from './sousou-row.vue'
import type { Id } from '@/common/contents'

interface PageFor { keyword: string, pageNo: number, pageSize: number }
interface FoundPart { list: FoundContent[] | null, totalCount?: Id }

declare module '@/common/server' {
  interface Operations {
    /** `type` is where it is searched for. */
    addRecord: [{ searchKey: string, token: string, type: number }, unknown]
    getHotSearhList: [{ type: number }, { id: Id, searchkey: string }[] | null]
    getSouSouList: [{ title: string, pageNo: number, pageSize: number }, SouSouEntry[]]
    searchListByFieldPage: [{ keyword: string }, { list: FoundContent[] | null } | null]
    searchListPage: [PageFor & { conType: number }, { list: FoundContent[] | null } | null]
    searchMoreListPageNew: [PageFor, { specialPage?: FoundPart | null, audioPage?: FoundPart | null } | null]
  }
}
