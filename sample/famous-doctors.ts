import type { Doctor, PointType } from './famous-doctors-written.ts'
import type { Kind } from './knowledge/kinds.ts'
import type { Endpoints } from './server.ts'
import { countText } from './articles.ts'
import { books } from './books.ts'
import { doctors } from './famous-doctors-written.ts'
import { entryNamed } from './knowledge/entries.ts'
import { profileOf } from './profile.ts'
import { paged, picture, Refusal } from './server.ts'

/** What experience is about, and the kind of entry that tells more. */
export const pointTypes: Record<PointType, [name: string, kind: Kind]> = { 1: ['方剂', 3], 2: ['中药', 2], 3: ['经穴', 6], 4: ['证候', 4] }

const colours = [['#F3E6D4', '#8A5A3C'], ['#E3EBE2', '#476B59']] as const

function designationsOf({ titles }: Doctor) {
  return titles.map((title, index) => {
    const [bgColor, titleColor] = colours[index % colours.length]!
    return { title, bgColor, titleColor }
  })
}

/** A doctor as the head of a page or of a card shows them. */
export function cardOf(doctor: Doctor) {
  return {
    experienceId: doctors.indexOf(doctor) + 1,
    doctorName: doctor.name,
    headPortrait: picture(doctor.name, 234, 234),
    ...designationsOf(doctor)[0],
    sectName: doctor.school ?? '',
    area: doctor.area,
  }
}

/** All there is, with the entries that it is about. */
export const experiences = doctors.flatMap((doctor, doctorIndex) => doctor.experiences.map((experience, index) => {
  const [pointTypeName, kind] = pointTypes[experience.pointType]
  const { id: pointId, originalSource = '' } = entryNamed(experience.point, kind)
  return {
    ...experience,
    originalSource,
    doctor,
    id: (doctorIndex + 1) * 100 + index + 1,
    pointTypeName,
    pointId,
    diseaseId: entryNamed(experience.disease, 5).id,
  }
}))

export type Experience = typeof experiences[number]

function toItem({ doctor, id, originalSource, isRejected, isFirst, point, original, disease, subtype = '', syndromes = '', text, references = '', cases = [], year, use = 0 }: Experience) {
  return {
    ...cardOf(doctor),
    experienceAcademicId: id,
    recommend: isRejected ? 0 : 1,
    pointName: point,
    pointOriginal: original,
    originalSource,
    diseaseName: disease,
    diseaseSubtype: subtype,
    syndromes,
    academicExperience: text,
    references,
    // old books count no successes, but what is in their formulas can be counted
    dataType: use ? 1 : 0,
    data: use,
    caseNum: cases.length,
    year,
    firstView: isFirst ? 1 : 0,
  }
}

export function countAdvice(rows: Experience[]) {
  return {
    recommendNum: rows.filter(({ isRejected }) => !isRejected).length,
    noRecommendNum: rows.filter(({ isRejected }) => isRejected).length,
  }
}

function doctorOf(id: unknown) {
  const doctor = doctors[Number(id) - 1]
  if (!doctor)
    throw new Refusal(1001, '没有找到这位名医')
  return doctor
}

const caseIdOf = (doctor: Doctor, index: number) => (doctors.indexOf(doctor) + 1) * 100 + index + 1

/** The rows of one tab of a doctor's home: by disease, by what the experience is about, or the cases. */
function academicOf({ id, type }: Record<string, any>) {
  const doctor = doctorOf(id)
  const experienceId = Number(id)
  if (Number(type) === 3)
    return doctor.cases.map(({ title: caseTitle }, index) => ({ experienceId, caseId: caseIdOf(doctor, index), caseTitle }))
  const own = experiences.filter(experience => experience.doctor === doctor)
  const field = Number(type) === 1 ? 'diseaseId' : 'pointType'
  return [...new Set(own.map(experience => experience[field]))].map((value) => {
    const rows = own.filter(experience => experience[field] === value)
    const { diseaseId, disease: diseaseName, pointType, pointTypeName } = rows[0]!
    return { experienceId, pointType, experienceAcademicNum: rows.length, ...countAdvice(rows), ...Number(type) === 1 ? { diseaseId, diseaseName } : { pointTypeName } }
  })
}

/** What a doctor wrote about one disease, or about one type of point. */
function writtenBy({ id, type, diseaseId, pointType }: Record<string, any>) {
  return experiences.filter(experience =>
    experience.doctor === doctorOf(id)
    && (Number(type) !== 1 || experience.diseaseId === Number(diseaseId))
    && (!pointType || experience.pointType === Number(pointType)))
}

const namesOf = (names: (string | undefined)[]) => [...new Set(names)].filter(name => name !== undefined)

/** What doctors are searched by, each numbered by its place from 1 on. */
export const titles = namesOf(doctors.flatMap(({ titles }) => titles))
export const schools = namesOf(doctors.map(({ school }) => school))
export const dynasties = namesOf(doctors.map(({ dynasty }) => dynasty))

/** Narrows experience down as the search for doctors allows. */
export function isChosen({ doctor, subtype = '', syndromes = '' }: Experience, choice: Record<string, any>) {
  return (!choice.tagId || doctor.titles.includes(titles[choice.tagId - 1]!))
    && (!choice.sectId || doctor.school === schools[choice.sectId - 1])
    && (!choice.yearRange || doctor.dynasty === dynasties[choice.yearRange - 1])
    && (!choice.area || doctor.area === choice.area)
    && (!choice.diseaseSubtype || choice.diseaseSubtype.split(',').includes(subtype))
    && (!choice.syndromes || choice.syndromes.split(',').includes(syndromes))
}

/** What all doctors wrote about one point for one disease. */
function found({ experiencePoint, diseaseId, pointType, firstView, ...choice }: Record<string, any>) {
  return experiences.filter(experience =>
    experience.pointId === Number(experiencePoint)
    && experience.diseaseId === Number(diseaseId)
    && experience.pointType === Number(pointType)
    && isChosen(experience, choice)
    && (!firstView || experience.isFirst))
}

const countDoctors = (rows: Experience[]) => new Set(rows.map(({ doctor }) => doctor)).size
const countCases = (rows: Experience[]) => new Set(rows.flatMap(({ doctor, cases = [] }) => cases.map(place => `${doctor.name} ${place}`))).size

/** The diseases of which doctors wrote. */
const diseases = [...new Set(experiences.map(({ diseaseId }) => diseaseId))].map((diseaseId) => {
  const rows = experiences.filter(experience => experience.diseaseId === diseaseId)
  const news = rows.filter(({ isFirst }) => isFirst)
  const writers = [...new Set(rows.map(({ doctor }) => doctor))]
  const diseaseName = rows[0]!.disease
  return {
    diseaseId,
    diseaseName,
    coverImg: picture(diseaseName, 346, 440),
    updateExperienceNum: countDoctors(news),
    updateAcademicNum: news.length,
    updateCaseNum: countCases(news),
    headPortrait: writers.map(doctor => cardOf(doctor).headPortrait).join(),
    isHot: rows.length > 3 ? 1 : 0,
    experienceNum: writers.length,
    experienceAcademicNum: rows.length,
    caseNum: countCases(rows),
    countView: rows.length * 48,
  }
})

export default {
  '/api/book/doctorRecommend': ({ bookId }) => {
    const book = books.find(({ id }) => id === Number(bookId))
    return doctors.flatMap((doctor, index) => {
      const { title: tagName, ...colours } = designationsOf(doctor)[0] ?? {}
      return doctor.books.includes(book?.bookName ?? '') ? [{ id: index + 1, headPortrait: picture(doctor.name, 234, 234), doctorName: doctor.name, tagName, ...colours }] : []
    })
  },

  '/api/doctorExperience/getDoctorExperienceDiseaseListForHead': () => ({
    experienceNum: doctors.length,
    experienceAcademicNum: experiences.length,
    caseNum: doctors.flatMap(({ cases }) => cases).length,
  }),
  '/api/doctorExperience/getDoctorExperienceDiseaseList': page => paged(diseases, page),
  '/api/secret/getDoctorExperienceRegion': () => diseases,
  // the key of a shared home tells whose it is
  '/api/doctorExperience/dealDoctorExperienceShare': ({ experienceId }) => `doctor-${experienceId}`,
  '/api/doctorExperience/getDoctorHome': ({ id, shareKey = '' }) => {
    const doctor = doctorOf(id || shareKey.replace('doctor-', ''))
    const { experienceId, ...card } = cardOf(doctor)
    return {
      ...card,
      id: experienceId,
      company: doctor.dynasty,
      formatDate: doctor.life,
      jobTitle: doctor.post,
      nation: doctor.nation,
      professionalName: doctor.speciality,
      introduction: doctor.introduction,
      listDoctorDesignation: designationsOf(doctor),
      listDoctorExperienceBook: books.filter(({ bookName }) => doctor.books.includes(bookName))
        .map(({ id: bookId, bookName, author, photo, pointNum }) => ({ bookId, bookName, author, photo, countView: countText(pointNum) })),
      caseNum: doctor.cases.length,
    }
  },
  '/api/doctorExperience/getDoctorExperienceAcademic': academicOf,
  '/api/doctorExperience/getDoctorExperienceDetail': (params) => {
    const { pointType, ...rest } = params
    const isOfDisease = Number(params.type) === 1
    const rows = writtenBy(isOfDisease ? rest : params)
    return {
      ...cardOf(doctorOf(params.id)),
      notes: '古书里的病名和今天不完全对应，这里放在最接近的病名下面',
      diseaseName: isOfDisease ? rows[0]?.disease : undefined,
      pointTypeName: isOfDisease ? undefined : pointTypes[pointType as PointType]?.[0],
      listPointType: isOfDisease
        ? [...new Set(rows.map(({ pointType }) => pointType))].map((pointType) => {
            const [pointTypeName] = pointTypes[pointType]
            return { pointType, pointTypeName, pointTypeAlias: pointTypeName }
          })
        : null,
    }
  },
  '/api/doctorExperience/getDoctorExperienceAcademicPage': params => paged(writtenBy(params).map(toItem), params),
  '/api/doctorExperience/getDoctorMedicineCaseDetaiList': ({ id, caseId, experienceAcademicId }) => {
    const doctor = doctorOf(id)
    const linked = experiences.find(experience => experience.id === Number(experienceAcademicId))?.cases
    const cases = doctor.cases.map(({ title: caseTitle, summary: caseSummary, content: caseContent, note, provenance }, index) =>
      ({ id: caseIdOf(doctor, index), caseTitle, caseSummary, caseContent, note, provenance }))
    return {
      ...cardOf(doctor),
      listMedicineCase: cases.filter(({ id }, index) => caseId ? id === Number(caseId) : linked?.includes(index)),
    }
  },
  '/api/doctorExperience/addDoctorCaseViewCount': () => null,
  '/api/doctorExperience/getSearchDoctorExperienceDetail': (params, learner) => {
    const { experiencePoint, pointType, diseaseId } = params
    const rows = found(params)
    return {
      experiencePoint,
      pointType: Number(pointType),
      diseaseId,
      pointName: rows[0]?.point,
      pointTypeName: rows[0]?.pointTypeName,
      diseaseName: rows[0]?.disease,
      ...countAdvice(rows),
      experienceNum: countDoctors(rows),
      firstViewNum: rows.filter(({ isFirst }) => isFirst).length,
      isSecretVip: profileOf(learner).isSecretVip,
    }
  },
  '/api/doctorExperience/getSearchDoctorExperienceAcademicPage': params => paged(found(params).map(toItem), params),
} satisfies Endpoints
