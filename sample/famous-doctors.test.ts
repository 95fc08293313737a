import type { Learner } from './server.ts'
import { expect, it } from 'vitest'
import { articles } from './articles.ts'
import { articlesOf, chapters } from './classics/reading.ts'
import { courses } from './courses.ts'
import { doctors } from './famous-doctors-written.ts'
import endpoints from './famous-doctors.ts'

const ids = [1, 2, 3]
const guest: Learner = { token: '' }

it('has texts whose links lead to articles, books and courses that exist', () => {
  const links = [...JSON.stringify(doctors).matchAll(/<a id=\\"([^"\\]+)/g)].map(([, id]) => id!.split('_').map(Number))
  const has = (list: { id: number }[], id?: number) => list.some(item => item.id === id)
  const hasPassage = ([articleId, , bookId, materialId]: number[]) => chapters.some(chapter =>
    chapter.bookId === bookId && chapter.materialId === materialId && articlesOf(chapter).some(article => article.articleId === articleId))
  expect(links.filter(link => !(link[1] === undefined ? has(courses, link[0]) : link[1] === 1 ? has(articles, link[0]) : hasPassage(link)))).toEqual([])
  // one of every form
  expect(new Set(links.map(([, kind]) => kind))).toEqual(new Set([undefined, 1, 2]))
})

it.each(ids)('leads from the home of doctor %i to everything that the doctor wrote', (id) => {
  const items = [1, 2].map(type => endpoints['/api/doctorExperience/getDoctorExperienceAcademic']({ id, type }).flatMap(row =>
    endpoints['/api/doctorExperience/getDoctorExperienceAcademicPage']({ ...row, ...type === 1 && { pointType: '' }, id, type, pageSize: 20 }).records))
  for (const list of items)
    expect(list).toHaveLength(doctors[id - 1]!.experiences.length)
  for (const { experienceAcademicId, caseNum } of items[0]!)
    expect(endpoints['/api/doctorExperience/getDoctorMedicineCaseDetaiList']({ id, experienceAcademicId }).listMedicineCase).toHaveLength(caseNum)
})

it('finds a shared home by its key', () => {
  const shareKey = endpoints['/api/doctorExperience/dealDoctorExperienceShare']({ experienceId: 2 })
  expect(endpoints['/api/doctorExperience/getDoctorHome']({ shareKey })).toMatchObject({ id: 2, doctorName: '李东垣' })
})

it('gathers what several doctors wrote about one formula for one disease', () => {
  const params = { experiencePoint: '3001', diseaseId: '5001', pointType: '1' }
  expect(endpoints['/api/doctorExperience/getSearchDoctorExperienceDetail'](params, guest)).toMatchObject({ pointName: '桂枝汤', diseaseName: '普通感冒', experienceNum: 2 })
  expect(endpoints['/api/doctorExperience/getSearchDoctorExperienceAcademicPage']({ ...params, area: '江苏', syndromes: '太阳中风' }).total).toBe(2)
  expect(endpoints['/api/doctorExperience/getSearchDoctorExperienceAcademicPage']({ ...params, area: '河北' }).total).toBe(0)
})
