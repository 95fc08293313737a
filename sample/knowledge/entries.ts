import type { Endpoints, Learner } from '../server.ts'
import type { Kind } from './kinds.ts'
import type { Written } from './written.ts'
import { countText } from '../articles.ts'
import { books } from '../books.ts'
import { courses } from '../courses.ts'
import { subjectOf } from '../covers.ts'
import { countMarks, markOf, setMark } from '../marks.ts'
import { picture, Refusal } from '../server.ts'
import { acupoints } from './acupoints.ts'
import { compositionOf } from './composition.ts'
import { diseases } from './diseases.ts'
import { formulas } from './formulas.ts'
import { herbs } from './herbs.ts'
import { kinds } from './kinds.ts'
import { patents } from './patents.ts'
import { terms } from './terms.ts'
import { toHtml } from './written.ts'

export interface Entry extends Written {
  id: number
  kind: Kind
}

const written: Record<Kind, Written[]> = { 1: patents, 2: herbs, 3: formulas, 4: terms, 5: diseases, 6: acupoints }

/** Numbered by kind and place: the first herb is 2001. */
export const entries = Object.entries(written).flatMap(([kind, ofKind]) => ofKind.map((entry, index): Entry =>
  ({ ...entry, kind: Number(kind) as Kind, id: Number(kind) * 1000 + index + 1 })))

export function entryOf(kind: Kind, id: unknown) {
  const entry = entries.find(entry => entry.kind === kind && entry.id === Number(id))
  if (!entry)
    throw new Refusal(1001, '没有找到这个词条')
  return entry
}

/** An entry by its name. Where two kinds share one, the kind tells. */
export function entryNamed(name: string, kind?: Kind) {
  const entry = entries.find(entry => entry.name === name && (!kind || entry.kind === kind))
  if (!entry)
    throw new Error(`no entry is called ${name}`)
  return entry
}

const words = (text = '') => text.split(' ').filter(Boolean)

/** Whichever of two entries names the other, both lead to each other. */
function relatedTo(entry: Entry) {
  words(entry.related).forEach(name => entryNamed(name))
  return entries.filter(other => other !== entry && (words(entry.related).includes(other.name) || words(other.related).includes(entry.name)))
}

function lessonOf(id: number) {
  const course = courses.find(course => course.id === Math.floor(id / 1000))
  const lesson = course?.chapters.flatMap(({ lessons }) => lessons)[id % 1000 - 1]
  if (!course || !lesson?.isFree)
    throw new Error(`lesson ${id} is no trial lesson`)
  return { id, courseId: course.id, title: lesson.title, courseName: course.title }
}

function bookOf(name: string) {
  const book = books.find(({ bookName }) => bookName === name)
  if (!book)
    throw new Error(`no book is called ${name}`)
  const { id: bookId, bookName, photo, author, pointNum } = book
  return { bookId, bookName, photo, author, pointNum: countText(pointNum) }
}

/** Entries that can be drawn have a picture in lists. */
export const coverOf = ({ name }: Entry) => subjectOf(name).word ? picture(name, 148, 148) : undefined

const markName = ({ kind, id }: Entry, mark: string) => `knowledge-${kind}-${id}-${mark}`
const countUseful = (entry: Entry, learner: Learner) => countMarks(learner, markName(entry, 'useful'), 9 + entry.id * 37 % 180)

function detailOf(entry: Entry, learner: Learner) {
  const { kind, id, name, related, lessons = [], books = '', filters, cate, sanPin, parts, weights, ...fields } = entry
  const { name: nameField, sections } = kinds[kind]
  const shown = Object.keys(sections).filter(field => entry[field])
  const isRich = (field: string, value: unknown): value is string => typeof value === 'string' && (field in sections || field === 'definition')
  const others = relatedTo(entry)
  return {
    ...Object.fromEntries(Object.entries(fields).map(([field, value]) => [field, isRich(field, value) ? toHtml(value) : value])),
    id,
    [kinds[kind].id]: id,
    [nameField]: name,
    ...kind === 3 && { compositionImg: picture(compositionOf(name), 1328, 780) },
    // the source line is the last that the contents lead to, except on the page of an acupoint
    listCatalogue: [...shown.map(field => sections[field]), ...entry.source && kind !== 6 ? ['来源'] : []],
    isCollect: markOf(learner, markName(entry, 'collect')),
    isUseful: markOf(learner, markName(entry, 'useful')),
    countUseful: countUseful(entry, learner),
    listCourse: lessons.map(lessonOf),
    listBook: words(books).map(bookOf),
    ...Object.fromEntries(Object.entries(kinds).map(([kind, fields]) =>
      [fields.list, others.filter(other => other.kind === Number(kind)).map(({ id, name }) => ({ [fields.id]: id, [fields.name]: name }))])),
  }
}

function collect({ type, businessId, status }: Record<string, any>, learner: Learner) {
  setMark(learner, markName(entryOf(type, businessId), 'collect'), status)
  return { isCollect: status }
}

function markUseful({ type, businessId, status }: Record<string, any>, learner: Learner) {
  const entry = entryOf(type, businessId)
  setMark(learner, markName(entry, 'useful'), status)
  return { isUseful: status, totalUseful: countUseful(entry, learner) }
}

export default {
  '/api/medicineChinesePatent/getMedicineChinesePatentDetail': ({ id }, learner) => detailOf(entryOf(1, id), learner),
  '/api/medicineChineseTraditional/getMedicineChineseTraditionalDetail': ({ id }, learner) => detailOf(entryOf(2, id), learner),
  '/api/medicinePrescription/getMedicinePrescriptionDetail': ({ id }, learner) => detailOf(entryOf(3, id), learner),
  '/api/medicineDictionary/getMedicineDictionaryDetail': ({ id }, learner) => detailOf(entryOf(4, id), learner),
  '/api/medicineDisease/getMedicineDiseaseDetail': ({ diseaseId }, learner) => detailOf(entryOf(5, diseaseId), learner),
  '/api/medicineAcupoints/getMedicineAcupointsDetail': ({ acupointsId }, learner) => detailOf(entryOf(6, acupointsId), learner),
  '/api/medicineDictionary/dealCollect': collect,
  '/api/medicineDisease/dealCollect': collect,
  '/api/medicineAcupoints/dealCollect': collect,
  '/api/medicineDictionary/dealUseful': markUseful,
  '/api/medicineDisease/dealUseful': markUseful,
  '/api/medicineAcupoints/dealUseful': markUseful,
  '/api/userErrorCorrection/dealAdd': ({ conId, source, errorType, otherRemark }, learner) => {
    learner.corrections = [...learner.corrections ?? [], { conId, source, errorType, otherRemark }]
  },
} satisfies Endpoints
