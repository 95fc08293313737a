import type { Id } from './contents'
import { listOf } from './reply'

/** The lists in which a record names the entries of the knowledge base that belong to it, in the order in which they are shown. */
const lists = [
  { kind: 4, heading: '词典', list: 'listMedicineDictionary', id: 'id', name: 'nounTerm' },
  { kind: 2, heading: '中药', list: 'listMedicineChineseTraditional', id: 'id', name: 'medicineName' },
  { kind: 3, heading: '方剂', list: 'listMedicinePrescription', id: 'id', name: 'prescriptionName' },
  { kind: 1, heading: '中成药', list: 'listMedicineChinesePatent', id: 'id', name: 'drugName' },
  { kind: 5, heading: '疾病', list: 'listMedicineDisease', id: 'diseaseId', name: 'diseaseName' },
  { kind: 6, heading: '经穴', list: 'listMedicineAcupoints', id: 'acupointsId', name: 'acupointsName' },
] as const

export const relatedKinds = lists.length

type Lists = (typeof lists)[number]

export type RelatedLists = { [Found in Lists as Found['list']]?: (Record<Found['id'], Id> & Record<Found['name'], string>)[] | null }

/** An entry as others name it; `findKnowledge` leads to it. */
export interface EntryName { kind: Id, id: Id, name: string }

/** The entries that belong to a record, by their kinds. Kinds without any are left out. */
export function relatedEntries(record: RelatedLists): { heading: string, entries: EntryName[] }[] {
  return lists.map(({ kind, heading, list, id, name }) => ({
    heading,
    entries: listOf<Record<string, any>>(record[list]).map(item => ({ kind, id: item[id], name: item[name] })),
  })).filter(({ entries }) => entries.length)
}
