import type { Id } from './contents'
import type { PageAddress } from '@/platform/pages'

interface KnowledgeKind {
  /** The number by which servers know the kind. Some lists have numbers of their own. */
  number: number
  heading: string
  page: PageAddress
  /** The page takes the id in plain, with the enciphered one beside it for its shared link. */
  hasPlainId?: boolean
  /** The picture before an entry's name. Terms of the dictionary have none of their own. */
  mark?: string
  /** The list in which other records name such entries, and the fields of an entry's id and name. */
  list: string
  id: string
  name: string
}

/** The kinds of entries in the knowledge base, in the order in which they are shown. */
export const knowledgeKinds = [
  { number: 4, heading: '词典', page: '/pages/knowledge/dictionary', list: 'listMedicineDictionary', id: 'id', name: 'nounTerm' },
  { number: 2, heading: '中药', page: '/pages/knowledge/chinese-traditional', mark: '/static/search/zhongyao.png', list: 'listMedicineChineseTraditional', id: 'id', name: 'medicineName' },
  { number: 3, heading: '方剂', page: '/pages/knowledge/prescription', mark: '/static/search/fangji.png', list: 'listMedicinePrescription', id: 'id', name: 'prescriptionName' },
  { number: 1, heading: '中成药', page: '/pages/knowledge/chinese-patent', mark: '/static/search/zhongchengyao.png', list: 'listMedicineChinesePatent', id: 'id', name: 'drugName' },
  { number: 5, heading: '疾病', page: '/pages/knowledge/disease', mark: '/static/search/jibing.png', list: 'listMedicineDisease', id: 'diseaseId', name: 'diseaseName' },
  { number: 6, heading: '经穴', page: '/pages/knowledge/meridian-point', hasPlainId: true, mark: '/static/search/jingxue.png', list: 'listMedicineAcupoints', id: 'acupointsId', name: 'acupointsName' },
] as const satisfies readonly KnowledgeKind[]

export type KindNumber = (typeof knowledgeKinds)[number]['number']

/** A kind by its number, which may have come as text. */
export function findKind(number: Id): KnowledgeKind | undefined {
  return knowledgeKinds.find(kind => String(kind.number) === String(number))
}
