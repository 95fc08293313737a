import type { Id } from '@/common/contents'
import type { PageTarget } from '@/platform/pages'
import { findKnowledge } from '@/common/open-content'
import { plainText } from '@/common/plain-text'
import { listOf } from '@/common/reply'

/** An entry of the knowledge base that an article speaks of. Its name and its id stand in fields that differ by list. */
export type RelatedEntry = { content: string, coverImg?: string, knowledgeType?: Id } & Record<string, unknown>

/** Each list, in the order in which they are shown, with its fields for the name and the id. */
const lists = {
  listMedicineAcupoints: ['acupointsName', 'acupointsId'],
  listMedicineChinesePatent: ['drugName', 'id'],
  listMedicineChineseTraditional: ['medicineName', 'id'],
  listMedicineDictionary: ['nounTerm', 'id'],
  listMedicineDisease: ['diseaseName', 'diseaseId'],
  listMedicinePrescription: ['prescriptionName', 'id'],
} as const

export type RelatedEntries = { [List in keyof typeof lists]?: RelatedEntry[] | null }

/** The kinds of entries, by the numbers that they have here. */
const kinds: Partial<Record<Id, number>> = { 2: 4, 3: 2, 4: 3, 5: 1, 6: 5, 7: 6 }

export interface KnowledgeCard { name: string, text: string, photo?: string, target?: PageTarget }

export function knowledgeCards(related: RelatedEntries): KnowledgeCard[] {
  return Object.entries(lists).flatMap(([list, [name, id]]) => listOf(related[list as keyof typeof lists]).map(entry => ({
    name: String(entry[name] ?? ''),
    text: plainText(entry.content),
    photo: entry.coverImg,
    target: findKnowledge(kinds[entry.knowledgeType ?? ''] ?? '', entry[id] as Id),
  })))
}
