import type { CallOptions } from '@/common/http.interceptor'
import type { KindNumber } from '@/common/knowledge-kinds'
import type { RelatedLists } from '@/common/related-entries'
import type { Mark } from '@/common/taps'
import type { BookCard } from '@/components/book/book-cards.vue'
import type { TrialLesson } from '@/components/course/trial-lessons.vue'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { store } from '@/store'

/** An entry as its server gives it. What only some kinds have is named in the table below. */
export interface KnowledgeEntry extends RelatedLists {
  isCollect: Mark
  isUseful: Mark
  countUseful: number
  notice?: string | null
  source?: string | null
  /** One text for each section, and mostly one for the source. */
  listCatalogue?: string[] | null
  listCourse?: TrialLesson[] | null
  listBook?: BookCard[] | null
  /** An acupoint's number on its channel. */
  number?: string | null
  /** An acupoint's film: its id at the video service. */
  aliVid?: string | null
  duration?: number
  [field: string]: any
}

export interface EntrySettings {
  getDetail: (id: string) => Promise<KnowledgeEntry | null>
  dealCollect: typeof server.medicineDictionaryDealCollect
  dealUseful: typeof server.medicineDictionaryDealUseful
  /** The number that error reports know it by. */
  source: number
  /** How mistakes are reported, where that differs. */
  reporting?: CallOptions

  /** The fields of the header beside the name: its pinyin, what stands small below it, and what has a caption. */
  pinyin?: string
  lines?: Record<string, string>
  facts?: Record<string, string>
  /** The fields of the sections by their headings. A picture's field is named after that of its section. */
  sections: Record<string, string>
  /** Has no headings, and so no catalogue. */
  isPlain?: boolean

  /** How far below the window's top a section begins that counts as the one being read, in px. */
  lead?: number
  /** Catalogue rows lead to the sections that are called like them, not to the one at their place. None leads to the source. */
  isCalledByName?: boolean
  /** Whether it is useful to the learner is said by the server's reply. */
  isUsefulTold?: boolean
  /** Guests may open the books. */
  hasOpenBooks?: boolean
  /** Guests may not share it. */
  isSharedByLearners?: boolean
}

const dictionaryCalls = {
  dealCollect: server.medicineDictionaryDealCollect,
  dealUseful: server.medicineDictionaryDealUseful,
}

const asked = (id: string, type: number) => ({ id, type, appKey: store.vuex_appkey, token: store.token })

/** All in which the pages of entries differ, by the numbers of their kinds. */
export const entrySettings: Record<KindNumber, EntrySettings> = {
  1: {
    ...dictionaryCalls,
    getDetail: id => server.getMedicineChinesePatentDetail(asked(id, 1)),
    source: 2,
    pinyin: 'pinyin',
    lines: { '': 'medicineType' },
    sections: {
      成分: 'ingredient',
      性状: 'traits',
      功能主治: 'functionIndication',
      规格: 'specification',
      用法用量: 'dosage',
      不良反应: 'adverseReactions',
      禁忌: 'prohibition',
      注意事项: 'precautions',
      药物相互作用: 'medicineInteractions',
      贮藏: 'store',
      包装: 'medicinePackage',
      有效期: 'validPeriod',
      执行标准: 'executiveStandard',
      批准文号: 'approvalNumber',
      说明书修订: 'manualRevision',
      生产企业: 'enterprise',
      生产地址: 'productionAddress',
      邮政编码: 'postalCode',
      电话号码: 'phone',
      传真号码: 'faxNumber',
      网址: 'internetSite',
    },
    hasOpenBooks: true,
  },
  2: {
    ...dictionaryCalls,
    getDetail: id => server.getMedicineChineseTraditionalDetail(asked(id, 2)),
    source: 3,
    pinyin: 'pinying',
    facts: { 始载出处: 'originalSource', 别名: 'alias' },
    sections: {
      用药部位: 'medicationSite',
      炮制: 'concoct',
      药性: 'medicineProperty',
      功效: 'effect',
      主治: 'indications',
      用法用量: 'dosage',
      毒性: 'toxicity',
      使用注意: 'useAttention',
      文献摘录: 'literatureExcerpt',
      临床研究: 'clinicalResearch',
      生境分布: 'habitatDistribution',
      原形态: 'originalForm',
      性状: 'traits',
      化学成分: 'chemicalComposition',
      药理作用: 'pharmacologicalAction',
      附方: 'attachedParty',
      备注: 'remark',
    },
  },
  3: {
    ...dictionaryCalls,
    getDetail: id => server.getMedicinePrescriptionDetail(asked(id, 3)),
    source: 4,
    facts: { 始载出处: 'originalSource', 别名: 'alias' },
    sections: {
      组成: 'composition',
      功效: 'effect',
      主治: 'indications',
      制剂方法: 'preparationMethod',
      用法用量: 'dosage',
      方解: 'prescriptionAntidote',
      辨证要点: 'dialecticalPoints',
      加减变化: 'additionAndSubtraction',
      注意事项: 'precautions',
      歌诀: 'songFormula',
      文献摘录: 'literatureAbstract',
      临床应用: 'clinicalApplication',
      药理作用: 'pharmacologicalAction',
      备注: 'remark',
    },
    lead: 0,
    isUsefulTold: true,
  },
  4: {
    ...dictionaryCalls,
    getDetail: id => server.getMedicineDictionaryDetail(asked(id, 4)),
    source: 1,
    lines: { '同义词：': 'synonym', '英 文 名：': 'englishName', '拉 丁 名：': 'latinName' },
    sections: { 释义: 'definition' },
    isPlain: true,
  },
  5: {
    getDetail: diseaseId => server.getMedicineDiseaseDetail({ diseaseId, token: store.token }),
    dealCollect: server.medicineDiseaseDealCollect,
    dealUseful: server.medicineDiseaseDealUseful,
    source: 5,
    sections: {
      别名: 'alias',
      类别: 'category',
      概述: 'summary',
      流行病学: 'epidemiology',
      病因: 'pathogeny',
      发病机制: 'pathogenesis',
      临床表现: 'clinicalManifestation',
      并发症: 'complication',
      实验室检查: 'laboratoryExamination',
      其他辅助检查: 'otherAuxiliaryInspections',
      诊断: 'diagnosis',
      鉴别诊断: 'differentialDiagnosis',
      治疗: 'treatment',
      预后: 'prognosis',
      预防: 'prevention',
      参考文献: 'reference',
    },
    hasOpenBooks: true,
  },
  6: {
    getDetail: acupointsId => server.getMedicineAcupointsDetail({ acupointsId, token: store.token }),
    dealCollect: server.medicineAcupointsDealCollect,
    dealUseful: server.medicineAcupointsDealUseful,
    source: 6,
    reporting: { isDirect: true },
    pinyin: 'pinyin',
    facts: { 始载出处: 'origin', 别名: 'alias' },
    sections: {
      释义: 'interpretation',
      所属经脉: 'meridiansName',
      定位: 'location',
      解剖: 'anatomy',
      主治: 'attending',
      操作: 'operation',
      配伍: 'compatibility',
      临床应用: 'clinicalApplication',
      特定穴: 'listMedicineSpecificAcupoints',
      注意事项: 'precautions',
      文献摘录: 'literatureExtract',
      备注: 'remarks',
      参考文献: 'reference',
    },
    isCalledByName: true,
    isSharedByLearners: true,
  },
}

/** An acupoint may belong to groups with names of their own. */
interface SpecialPoint { cateName: string, description: string }

interface Section {
  heading: string
  html?: string
  points?: SpecialPoint[]
  picture?: string
}

/** The sections of an entry that say something. A picture alone does not. */
export function sectionsOf(entry: KnowledgeEntry, { sections }: Pick<EntrySettings, 'sections'>): Section[] {
  return Object.entries(sections).flatMap(([heading, field]) => {
    const body = entry[field]
    const isList = Array.isArray(body)
    const content = isList ? listOf(body) : body
    return (isList ? content.length : content) ? [{ heading, [isList ? 'points' : 'html']: content, picture: entry[`${field}Img`] }] : []
  })
}
