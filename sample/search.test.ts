import { expect, it } from 'vitest'
import doctorSearch from './doctor-search.ts'
import search from './search.ts'

it.each(['孕妇', '华法林', '甘草'])('the knowledge base is searched for %s in what the results show', (keyword) => {
  const { list } = search['/medicineSearch/searchMedicineListByFieldPage']({ keyword, pageNo: 1, pageSize: 99 }) as { list: { content: string }[] }
  expect(list.filter(({ content }) => !content.replace(/<[^>]+>/g, '').includes(keyword))).toEqual([])
})

it.each([
  ['甘草', '《神农本草经》'],
  ['黄芪', '《神农本草经》，名黄耆'],
  ['脾胃', ''],
])('beside %s stands where it comes from itself', (keyword, originalSource) => {
  const { records } = doctorSearch['/api/doctorSearch/selectPointListByType4Point']({ keyword, pageNo: 1, pageSize: 4 }, { token: '' }) as { records: object[] }
  expect(records[0]).toMatchObject({ originalSource })
})
