import type { Experience } from './famous-doctors.ts'
import type { Endpoints, Learner } from './server.ts'
import { cardOf, countAdvice, dynasties, experiences, isChosen, pointTypes, schools, titles } from './famous-doctors.ts'
import { entries } from './knowledge/entries.ts'
import { profileOf } from './profile.ts'
import { paged } from './server.ts'

// A word is a disease, about which doctors have written, or something that they mention while they treat diseases.

/** What was written about the disease with this name, or else with one that holds the word. */
function writtenAbout(keyword: string) {
  const disease = experiences.find(({ disease }) => disease === keyword) ?? experiences.find(({ disease }) => keyword && disease.includes(keyword))
  return disease ? experiences.filter(({ diseaseId }) => diseaseId === disease.diseaseId) : []
}

/**
 * What is about something with the word in its name, or in the name that the doctor gave it, or else only speaks of it.
 * Rows go by their disease: two on different points would look the same.
 */
function mentioning(keyword: string) {
  const places = (['point', 'original', 'text'] as const).map(field => experiences.filter(experience => keyword && experience[field].replace(/<[^>]+>/g, '').includes(keyword)))
  const rows = places.find(rows => rows.length) ?? []
  return rows.filter(({ pointId, pointType }) => pointId === rows[0]!.pointId && pointType === rows[0]!.pointType)
}

export const isKnownToDoctors = (keyword: string) => writtenAbout(keyword).length + mentioning(keyword).length > 0

function headOf(rows: Experience[]) {
  const writers = [...new Set(rows.map(({ doctor }) => doctor))]
  return { doctorCount: writers.length, doctorHeadPortrait: writers.map(doctor => cardOf(doctor).headPortrait).join() }
}

/** One row for what several doctors wrote on a point for a disease. */
function rowsOf(rows: Experience[], learner: Learner) {
  const idsOf = ({ diseaseId, pointType, pointId }: Experience) => [diseaseId, pointType, pointId].join('_')
  return [...new Set(rows.map(idsOf))].map((ids) => {
    const own = rows.filter(row => idsOf(row) === ids)
    const { point: pointName, pointType, disease: diseaseName, diseaseId, pointId: experiencePoint, originalSource } = own[0]!
    const uses = own.flatMap(({ use }) => use ?? [])
    const { recommendNum: recommendCount, noRecommendNum: unRecommendCount } = countAdvice(own)
    return { ids, pointName, pointType, diseaseName, diseaseId, experiencePoint, originalSource, minData: uses.length ? Math.min(...uses) : 0, maxData: Math.max(0, ...uses), recommendCount, unRecommendCount, isVuRiviVip: profileOf(learner).isSecretVip }
  })
}

const ofType = (rows: Experience[], pointType: unknown) => rows.filter(row => row.pointType === Number(pointType))

export default {
  '/api/doctorSearch/getDoctorSearchHead': ({ keyword }) => {
    const rows = writtenAbout(keyword)
    return {
      ...headOf(rows),
      diseaseId: rows[0]?.diseaseId,
      pointTypeList: [...new Set(rows.map(({ pointType }) => pointType))].sort().map((pointType) => {
        const [pointTypeName] = pointTypes[pointType]
        return { pointType, pointTypeName, pointTypeAlias: pointTypeName }
      }),
    }
  },
  '/api/doctorSearch/getDoctorSearchHeadByPointType': ({ keyword }) => headOf(mentioning(keyword)),
  '/api/doctorSearch/selectPointListByType': ({ keyword, pointType, ...params }, learner) =>
    // all are about the one disease, which they need not name
    paged(rowsOf(ofType(writtenAbout(keyword), pointType).filter(row => isChosen(row, params)), learner).map(row => ({ ...row, diseaseName: null })), params),
  // the rows may be about something else that goes with the word: neither its source nor its rate is that of the word
  '/api/doctorSearch/selectPointListByType4Point': ({ keyword, ...page }, learner) => {
    const originalSource = entries.find(({ name }) => name === keyword)?.originalSource ?? ''
    return paged(rowsOf(mentioning(keyword), learner).map(row => ({ ...row, originalSource, ...row.pointName !== keyword && { minData: 0, maxData: 0 } })), page)
  },
  '/api/doctorSearch/selectDoctorSearchFilterList': ({ keyword, pointType }) => {
    const rows = ofType(writtenAbout(keyword), pointType)
    const offered = <Name>(all: readonly Name[], namesOf: (row: Experience) => readonly (Name | undefined)[]) =>
      all.flatMap((name, index) => rows.some(row => namesOf(row).includes(name)) ? [{ id: index + 1, title: name, name }] : [])
    const texts = (textOf: (row: Experience) => string | undefined) => [...new Set(rows.map(textOf))].filter(Boolean)
    return {
      doctorDesignationList: offered(titles, ({ doctor }) => doctor.titles),
      doctorSectList: offered(schools, ({ doctor }) => [doctor.school]),
      yearList: offered(dynasties, ({ doctor }) => [doctor.dynasty]),
      areaList: texts(({ doctor }) => doctor.area),
      diseaseSubtypeList: texts(({ subtype }) => subtype),
      syndromesList: texts(({ syndromes }) => syndromes),
    }
  },
  '/api/doctorSearch/doctorSearchViewCount': () => null,
} satisfies Endpoints
