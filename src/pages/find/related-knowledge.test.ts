import type { RelatedEntries } from './related-knowledge'
import { expect, it, vi } from 'vitest'
import { knowledgeCards } from './related-knowledge'

vi.mock('@/common/plain-text', () => ({ plainText: String }))

it('shows entries of every kind in the order of articles, each with its page', () => {
  const related = {
    listMedicineDictionary: [{ nounTerm: '营卫', id: 7, knowledgeType: 2, content: '' }],
    listMedicineChineseTraditional: [{ medicineName: '桂枝', id: 7, knowledgeType: 3, content: '' }],
    listMedicinePrescription: [{ prescriptionName: '桂枝汤', id: 7, knowledgeType: '4', content: '' }],
    listMedicineChinesePatent: [{ drugName: '六味地黄丸', id: 7, knowledgeType: 5, content: '' }],
    listMedicineDisease: [{ diseaseName: '感冒', diseaseId: 7, knowledgeType: 6, content: '' }, { diseaseName: '咳嗽', diseaseId: 8, knowledgeType: 8, content: '' }],
    listMedicineAcupoints: [{ acupointsName: '足三里', acupointsId: 7, knowledgeType: 7, content: '' }],
  } satisfies RelatedEntries
  expect(knowledgeCards(related).map(({ name, target }) => [name, target?.to])).toEqual([
    ['足三里', '/pages/knowledge/meridian-point'],
    ['六味地黄丸', '/pages/knowledge/chinese-patent'],
    ['桂枝', '/pages/knowledge/chinese-traditional'],
    ['营卫', '/pages/knowledge/dictionary'],
    ['感冒', '/pages/knowledge/disease'],
    ['咳嗽', undefined],
    ['桂枝汤', '/pages/knowledge/prescription'],
  ])
})
