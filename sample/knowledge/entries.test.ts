import type { Learner } from '../server.ts'
import { describe, expect, it } from 'vitest'
import endpoints, { entries } from './entries.ts'
import { formulas } from './formulas.ts'
import { herbs } from './herbs.ts'
import lists from './lists.ts'

const guest: Learner = { token: '' }

const details = {
  1: ['/api/medicineChinesePatent/getMedicineChinesePatentDetail', 'id'],
  2: ['/api/medicineChineseTraditional/getMedicineChineseTraditionalDetail', 'id'],
  3: ['/api/medicinePrescription/getMedicinePrescriptionDetail', 'id'],
  4: ['/api/medicineDictionary/getMedicineDictionaryDetail', 'id'],
  5: ['/api/medicineDisease/getMedicineDiseaseDetail', 'diseaseId'],
  6: ['/api/medicineAcupoints/getMedicineAcupointsDetail', 'acupointsId'],
} as const

it.each(entries)('$name leads on to other entries, lessons and books that exist', ({ kind, id }) => {
  const [path, field] = details[kind]
  const detail: Record<string, any> = endpoints[path]({ [field]: String(id) }, guest)
  const related = Object.keys(detail).filter(field => field.startsWith('listMedicine') && field !== 'listMedicineSpecificAcupoints')
  expect(related.flatMap(list => detail[list]).length).toBeGreaterThan(2)
})

/** The most that a text names: "3～9克，煎服。" is 9. */
const grams = (text: string) => Number(text.match(/(\d+)克/)?.[1] ?? 0)

it.each(formulas)('$name holds no more of a herb than its own entry allows', ({ parts }) => {
  for (const [part, , , today] of parts) {
    const herb = herbs.find(({ name }) => part.endsWith(name))
    if (herb)
      expect(grams(today), part).toBeLessThanOrEqual(grams(herb.dosage))
  }
})

describe('a list that is narrowed down', () => {
  const path = '/api/medicineChineseTraditional/getMCTList'
  const names = (params: object) => lists[path]({ pageSize: 50, ...params }).records.map(({ medicineName }) => medicineName)

  it('has what fits one choice of every group', () => {
    const { siQiList } = lists['/api/medicineChineseTraditional/getMCTQueryList']()
    const cold = siQiList!.find(({ dictValue }) => dictValue === '寒')!.dictKey
    expect(names({ siQiIds: String(cold) })).toEqual(['白芍', '柴胡', '黄芩', '金银花'])
    expect(names({ siQiIds: String(cold), cateTypeIds: '1,2' })).toEqual(['柴胡', '黄芩', '金银花'])
  })
})
