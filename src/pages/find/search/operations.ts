import type { SouSouEntry } from './sousou-row.vue'
import type { Id } from '@/common/contents'
import type { FoundContent } from '@/components/search/found-content'

interface PageFor { keyword: string, pageNo: number, pageSize: number }
interface FoundPart { list: FoundContent[] | null, totalCount?: Id }

declare module '@/common/server' {
  interface Operations {
    /** `type` is where it is searched for. */
    addRecord: [{ searchKey: string, token: string, type: number }, unknown]
    getHotSearhList: [{ type: number }, { id: Id, searchkey: string }[] | null]
    getSouSouList: [{ title: string, pageNo: number, pageSize: number }, SouSouEntry[]]
    searchMoreListPageNew: [PageFor, { specialPage?: FoundPart | null, audioPage?: FoundPart | null } | null]
  }
}
