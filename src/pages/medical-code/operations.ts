import type { ListedEntry } from './entry-list.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { FilterOption } from '@/components/sheet/filter-sheet.vue'

interface AskedPage { token: string, pageNo: number, pageSize: number }
type Options<List extends string> = [{ token: string }, Partial<Record<List, FilterOption[] | null>>]
/** What was chosen of each group of options: their keys, joined by commas. */
type Entries<Chosen extends string> = [AskedPage & Record<Chosen, string>, PageReply<ListedEntry>]

/** A term that many look up. */
export interface HotTerm { id: Id, dictId: Id, title: string, description?: string | null, bgColor?: string | null }

/** An entry that others are reading. `type` is the number of its kind. */
interface ReadEntry { type: number, medicineId: Id, medicineName: string, content?: string | null }

declare module '@/common/server' {
  interface Operations {
    getMedicineHome: [Record<string, never>, { listMedicineHome?: HotTerm[] | null, listMedicine?: ReadEntry[] | null } | null]
    medicineHomeAddViewCount: [{ token: string, id: Id }, unknown]

    getMCTQueryList: Options<'cateTypeList' | 'siQiList' | 'wuWeiList' | 'guiJingList' | 'sanPinList'>
    getMCTList: Entries<'cateTypeIds' | 'siQiIds' | 'wuWeiIds' | 'guiJingIds' | 'sanPinIds'>
    getPQueryList: Options<'cateTypeList'>
    getPrescriptionList: Entries<'cateTypeIds'>
    getAcupointsQueryList: Options<'cateList' | 'meridiansList' | 'bodyPartsList' | 'specialAcupointsList'>
    getAcupointsList: Entries<'cateIds' | 'meridiansIds' | 'bodyPartsIds' | 'specificAcupointsIds'>
  }
}
