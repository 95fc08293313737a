import type { Endpoints } from '../server.ts'
import type { Kind } from './kinds.ts'
import { paged } from '../server.ts'
import { entries, entryNamed } from './entries.ts'
import { toHtml } from './written.ts'

/** What each list can be narrowed down by: the name of the options in the reply, that of the choice in the request, and the options in order. */
const filters: Partial<Record<Kind, [options: string, choice: string, order: string][]>> = {
  2: [
    ['cateTypeList', 'cateTypeIds', '解表药 清热药 祛风湿药 化湿药 利水渗湿药 温里药 理气药 活血化瘀药 化痰止咳平喘药 安神药 平肝息风药 补虚药 收涩药'],
    ['siQiList', 'siQiIds', '寒 热 温 凉 平'],
    ['wuWeiList', 'wuWeiIds', '辛 甘 酸 苦 咸 淡 涩'],
    ['guiJingList', 'guiJingIds', '肺 大肠 胃 脾 心 小肠 膀胱 肾 心包 三焦 胆 肝'],
    ['sanPinList', 'sanPinIds', '上品 中品 下品'],
  ],
  3: [['cateTypeList', 'cateTypeIds', '解表剂 和解剂 清热剂 温里剂 补益剂 固涩剂 安神剂 理气剂 理血剂 祛湿剂 祛痰剂 消食剂']],
  6: [
    ['cateList', 'cateIds', '十四经穴 经外奇穴'],
    ['meridiansList', 'meridiansIds', '手太阴肺经 手阳明大肠经 足阳明胃经 足太阴脾经 手少阴心经 手太阳小肠经 足太阳膀胱经 足少阴肾经 手厥阴心包经 手少阳三焦经 足少阳胆经 足厥阴肝经 督脉 任脉'],
    ['bodyPartsList', 'bodyPartsIds', '头颈部 胸腹部 背腰部 上肢 下肢'],
    ['specialAcupointsList', 'specificAcupointsIds', '五输穴 原穴 络穴 郄穴 背俞穴 募穴 下合穴 八会穴 八脉交会穴 交会穴'],
  ],
}

const ofKind = (kind: Kind) => entries.filter(entry => entry.kind === kind)

/** Options that no entry has are not offered. */
function optionsOf(kind: Kind) {
  return Object.fromEntries(filters[kind]!.map(([options, , order]) => [
    options,
    order.split(' ').map((dictValue, index) => ({ dictKey: index + 1, dictValue })).filter(({ dictValue }) => ofKind(kind).some(entry => entry.filters?.[options]?.includes(dictValue))),
  ]))
}

/** An entry fits when it has one of the chosen options of every group. */
function listOf(kind: Kind, params: Record<string, any>) {
  const fitting = ofKind(kind).filter(entry => filters[kind]!.every(([options, choice, order]) => {
    const chosen = String(params[choice] ?? '').split(',').filter(Boolean).map(key => order.split(' ')[Number(key) - 1])
    return !chosen.length || entry.filters?.[options]?.some(option => chosen.includes(option))
  }))
  return paged(fitting.map(({ id, name, effect, attending }) => ({ id, medicineName: name, effect: effect ?? attending })), params)
}

/** Terms that many look up, each with the colour of its card. */
const hotTerms = [
  ['十八反', '#FFEFD3'],
  ['太阳中风', '#E6EDE4'],
  ['同身寸', '#F3E3DA'],
  ['君臣佐使', '#E6E3EC'],
  ['得气', '#E0E9EC'],
] as const

/** What others are reading, with a sentence from it. */
const beingRead = ['桂枝', '足三里', '藿香正气水', '失眠症', '逍遥散', '道地药材', '半夏', '普通感冒', '内关', '四君子汤']

export default {
  '/api/medicineChineseTraditional/getMCTQueryList': () => optionsOf(2),
  '/api/medicineChineseTraditional/getMCTList': params => listOf(2, params),
  '/api/medicinePrescription/getPQueryList': () => optionsOf(3),
  '/api/medicinePrescription/getPrescriptionList': params => listOf(3, params),
  '/api/medicineAcupoints/getAcupointsQueryList': () => optionsOf(6),
  '/api/medicineAcupoints/getAcupointsList': params => listOf(6, params),
  '/api/medicineHome/getMedicineHome': () => ({
    listMedicineHome: hotTerms.map(([name, bgColor], index) => {
      const { id: dictId, definition } = entryNamed(name, 4)
      return { id: index + 1, dictId, title: name, description: toHtml(String(definition)), bgColor }
    }),
    listMedicine: beingRead.map((name) => {
      const { kind: type, id: medicineId, effect, functionIndication, attending, summary, definition } = entryNamed(name)
      return { type, medicineId, medicineName: name, content: String(effect ?? functionIndication ?? attending ?? summary ?? definition).trim().split('\n')[0] }
    }),
  }),
  '/api/medicineHome/addViewCount': () => null,
} satisfies Endpoints
