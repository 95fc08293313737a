import type { Course, Lesson } from './courses.ts'
import type { Live } from './live.ts'
import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { readingAlbum } from './course-articles.ts'
import { courses } from './courses.ts'
import { liveLessons, toLive } from './live.ts'
import { markOf } from './marks.ts'
import { profileOf } from './profile.ts'
import { film, picture, Refusal } from './server.ts'

/** What audio lessons sound like, with the length in seconds. */
export const sounds = [['pine-moon', 72], ['bamboo-spring', 66], ['listening-to-rain', 73], ['morning-mist', 76], ['far-hills', 74], ['lotus-breeze', 87], ['boat-at-dusk', 73]] as const

/** As on the servers of a real school, files in different folders bear the same name. */
export const soundUrl = (sound: string) => `/sample/media/${sound}/lesson.mp3`

export const timeText = (seconds: number) => [seconds / 60, seconds % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')

export interface Item { id: number, title: string, type: Lesson['type'], isFree?: true, content?: string }

/** One lesson of a course's contents. */
interface Material {
  title: string
  /** A category; the contents can be narrowed down to one. */
  cate?: string
  type: Lesson['type'] | 'live'
  items: Item[]
  /** Groups the items, by how many each chapter has. */
  chapters?: [title: string, count: number][]
  homework?: string
  answer?: string
  live?: Live
}

/** Lines to read aloud with the teacher. */
const recitation = {
  太阳病: ['太阳之为病，脉浮，头项强痛而恶寒', '太阳病，发热，汗出，恶风，脉缓者，名为中风', '太阳病，头痛，发热，汗出，恶风，桂枝汤主之'],
  阳明病与少阳病: ['阳明之为病，胃家实是也', '少阳之为病，口苦，咽干，目眩也'],
  三阴病: ['太阴之为病，腹满而吐，食不下，自利益甚，时腹自痛。若下之，必胸下结硬', '少阴之为病，脉微细，但欲寐也', '厥阴之为病，消渴，气上撞心，心中疼热，饥而不欲食，食则吐蛔，下之利不止'],
}

/** What the first course has beside its recorded lessons. */
const beside: Material[] = [
  {
    title: '原文跟读',
    cate: '跟读',
    type: 'audio',
    items: Object.values(recitation).flat().map((title, index) => ({ id: 1801 + index, title, type: 'audio' })),
    chapters: Object.entries(recitation).map(([title, lines]) => [title, lines.length]),
  },
  { title: readingAlbum.title, cate: '阅读', type: 'article', items: readingAlbum.articles.map(article => ({ ...article, type: 'article' })) },
  ...liveLessons.map((live): Material => ({ title: live.title, cate: '直播', type: 'live', items: [], live })),
]

/** Each chapter is one lesson: what it holds is of one kind. */
export function materialsOf(course: Course): Material[] {
  let id = course.id * 1000
  const recorded = course.chapters.map(({ lessons, ...chapter }): Material => ({
    ...chapter,
    type: lessons[0]!.type,
    items: lessons.map(lesson => ({ ...lesson, id: ++id })),
  }))
  return course.id === 1 ? [...recorded.map(material => ({ ...material, cate: '正课' })), ...beside] : recorded
}

export const conTypes = { video: [3, 7], audio: [5, 6], article: [0, 8], live: [11, 11] }
export const conTypeOf = ({ type, items }: Material) => conTypes[type][items.length > 1 ? 1 : 0]!

export const parts = { video: 'courseVideo', audio: 'courseAudio', article: 'courseArticle' }

interface Study {
  items: Record<number, { percent: number, seconds: number }>
  /** The lesson studied last, by course. */
  lessons: Record<number, number>
  /** When each item was studied to its end. */
  ends: Record<number, number[]>
  /** On which days something was studied. */
  days: Set<string>
}

const nothingStudied = (): Study => ({ items: {}, lessons: {}, ends: {}, days: new Set() })

const studies = new Map<number, Study>()

/** What a user has studied. Progress reports name the user, and carry no token. */
function studyOf(userId: number | string): Study {
  const key = Number(userId)
  const study = studies.get(key) ?? nothingStudied()
  studies.set(key, study)
  return study
}

/** A guest has studied nothing. */
export const studyBy = (learner: Learner) => learner.token ? studyOf(profileOf(learner).userId) : nothingStudied()

export function courseOf(id: number | string) {
  const course = courses.find(course => course.id === Number(id))
  if (!course)
    throw new Refusal(1001, '这门课已经不在了')
  return course
}

export const catesOf = (course: Course) => [...new Set(materialsOf(course).map(({ cate }) => cate))].filter(Boolean)

/** Lessons are numbered within their course. */
export const materialIdOf = (course: Course, index: number) => course.id * 100 + index + 1

export function findMaterial(materialId: number | string) {
  const course = courseOf(Math.floor(Number(materialId) / 100))
  const material = materialsOf(course)[Number(materialId) % 100 - 1]
  if (!material)
    throw new Refusal(1001, '这一课已经不在了')
  return { course, material }
}

export function toItem({ id, title, type, content = '' }: Item, course: Course, learner: Learner) {
  const study = studyBy(learner).items[id]
  const [sound, seconds] = sounds[id % sounds.length]!
  return {
    id,
    title,
    anchor: course.teacher,
    logo: picture(title, 240, 240),
    playProgress: study?.percent ?? 0,
    playProgressEntity: study ? { duration: study.seconds } : null,
    collectStatus: markOf(learner, `course-${id}`),
    ...type === 'audio' && { duration: timeText(seconds), aliUrl: soundUrl(sound) },
    ...type === 'video' && { duration: film.seconds, durationS: timeText(film.seconds), aliVid: `film-${id}` },
    ...type === 'article' && { durationS: `约${Math.ceil(content.length / 400)}分钟` },
  }
}

export function contentsOf({ type, items, chapters }: Material, course: Course, learner: Learner) {
  const list = items.map(item => toItem(item, course, learner))
  if (type === 'live')
    return {}
  if (chapters)
    return { chapterMap: chapters.map(([chapterName, count]) => ({ chapterName, dataList: list.splice(0, count) })) }
  return list.length > 1 ? { [`${parts[type]}s`]: list } : { [parts[type]]: list[0] }
}

function toMaterial(material: Material, course: Course, learner: Learner, index: number) {
  const { title, cate, items, live } = material
  const materialId = materialIdOf(course, index)
  const { items: studied, lessons } = studyBy(learner)
  return {
    materialId,
    courseId: course.id,
    title,
    conType: conTypeOf(material),
    albumId: items.length > 1 ? materialId : 0,
    cateId: catesOf(course).indexOf(cate) + 1,
    isHidden: 0,
    isFinished: items.length && items.every(({ id }) => studied[id]?.percent === 100) ? 1 : 2,
    ...live && toLive(live, course, learner),
    ...lessons[course.id] === materialId && { userCourseInfoVo: contentsOf(material, course, learner) },
  }
}

export function askAndAnswer({ homework, answer }: Material) {
  return { ask: homework ? `<p>${homework}</p>` : '', answer }
}

/** Everything that the course has, lesson by lesson. */
export const lessonsOf = (course: Course, learner: Learner) => materialsOf(course).map((material, index) => toMaterial(material, course, learner, index))

export default {
  '/api/study/dealAddOrUpdate': () => null,
  '/api/data/playProgress': ({ userId, courseId, materialId, conId, playProcess, duration }) => {
    const { items, lessons, ends, days } = studyOf(userId)
    days.add(dayjs().format('YYYY-MM-DD'))
    items[conId] = { percent: Math.max(playProcess, items[conId]?.percent ?? 0), seconds: duration }
    lessons[courseId] = Number(materialId)
    if (playProcess >= 100)
      (ends[conId] ??= []).push(Date.now())
  },
  '/api/lectures/courseContentViewAdd': () => null,
} satisfies Endpoints
