import type { KnowledgeEntry } from './entry-settings'
import { expect, it } from 'vitest'
import { entrySettings, sectionsOf } from './entry-settings'

it('shows the sections that say something, in the order of their kind', () => {
  const entry = { remark: '<p>无</p>', effect: '', dosage: null, habitatDistribution: '<p>广西</p>', habitatDistributionImg: '/a.png', traitsImg: '/b.png' }
  expect(sectionsOf(entry as Partial<KnowledgeEntry> as KnowledgeEntry, entrySettings[2])).toEqual([
    { heading: '生境分布', html: '<p>广西</p>', picture: '/a.png' },
    { heading: '备注', html: '<p>无</p>', picture: undefined },
  ])
})

it.each([[null, []], [[], []], [[null], []], [[null, { cateName: '原穴' }], [{ cateName: '原穴' }]]])('lists the groups of an acupoint: %j', (listMedicineSpecificAcupoints, points) => {
  const found = sectionsOf({ listMedicineSpecificAcupoints } as Partial<KnowledgeEntry> as KnowledgeEntry, entrySettings[6])
  expect(found.flatMap(section => section.points)).toEqual(points)
})
