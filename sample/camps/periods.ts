import type { Camp } from './camps.ts'
import dayjs from 'dayjs'
import { Refusal } from '../server.ts'
import { conTypeOf, courseOf, materialIdOf, materialsOf } from '../study.ts'
import { camps } from './camps.ts'

// Identifiers tell where they belong: camp 12, its second week 1202, the fourth day of it 12024, the first task of that day 120241.

export interface Task {
  taskId: number
  kind: 'lesson' | 'test'
  conId: number
  conType: number
  courseId: number
  materialId: number
  albumId: number
  title: string
}

/** What a day asks for: lessons, the first of which may have a test. */
export interface Day {
  weekId: number
  start: dayjs.Dayjs
  sections: { sectionName: string, tasks: Task[] }[]
}

export interface Period {
  id: number
  title: string
  /** 0 to come, 1 past, 2 now. */
  isArrive: 0 | 1 | 2
  start: dayjs.Dayjs
  end: dayjs.Dayjs
  days: Day[]
}

export function findCamp(id: number | string): Camp {
  const camp = camps.find(camp => camp.id === Number(id))
  if (!camp)
    throw new Refusal(1001, '这个训练营已经不在了')
  return camp
}

export const weekdayOf = (day: dayjs.Dayjs) => `周${'日一二三四五六'[day.day()]}`

/** Where in its course an item stands. */
function lessonOf(conId: number) {
  const course = courseOf(Math.floor(conId / 1000))
  const materials = materialsOf(course)
  const index = materials.findIndex(({ items }) => items.some(({ id }) => id === conId))
  const material = materials[index]
  if (!material)
    throw new Error(`no lesson ${conId}`)
  const materialId = materialIdOf(course, index)
  return {
    conId,
    conType: conTypeOf(material),
    courseId: course.id,
    materialId,
    albumId: material.items.length > 1 ? materialId : 0,
    title: material.items.find(({ id }) => id === conId)!.title,
  }
}

/** Some days close with a test. */
const hasTest = (day: number) => [0, 3, 5].includes(day % 7)

const length = ({ type }: Camp) => type ? 7 : 1

const known = new Map<Camp, { today: number, periods: Period[] }>()

const begun = dayjs().startOf('day')

/** The day from which camps are counted. They go on from day to day, and after four begin anew, so that some always run. */
const origin = (today: dayjs.Dayjs) => today.subtract(today.diff(begun, 'day') % 4, 'day')

/** A camp's days or weeks, which are laid out once a day. */
export function periodsOf(camp: Camp): Period[] {
  const today = dayjs().startOf('day')
  if (known.get(camp)?.today !== today.valueOf())
    known.set(camp, { today: today.valueOf(), periods: layOut(camp, today) })
  return known.get(camp)!.periods
}

function layOut(camp: Camp, today: dayjs.Dayjs): Period[] {
  const first = origin(today).add(camp.start, 'day')
  return camp.periods.map(({ title, days }, index) => {
    const id = camp.id * 100 + index + 1
    const start = first.add(index * length(camp), 'day')
    const end = start.add(length(camp), 'day')
    return {
      id,
      title,
      start,
      end,
      isArrive: start.isAfter(today) ? 0 : end.isAfter(today) ? 2 : 1,
      days: days.map((lessons, day) => {
        const weekId = id * 10 + day + 1
        return {
          weekId,
          start: start.add(day, 'day'),
          sections: lessons.map((conId, section) => {
            const lesson = lessonOf(conId)
            const taskId = weekId * 10 + section * 2 + 1
            const isTested = !section && hasTest(camp.type ? day : index)
            return { sectionName: lesson.title, tasks: [{ ...lesson, taskId, kind: 'lesson' }, ...isTested ? [{ ...lesson, taskId: taskId + 1, kind: 'test' as const }] : []] }
          }),
        }
      }),
    }
  })
}

export function findPeriod(id: number | string) {
  const period = periodsOf(findCamp(Math.floor(Number(id) / 100))).find(period => period.id === Number(id))
  if (!period)
    throw new Refusal(1001, '这里还没有任务')
  return period
}

export const tasksOf = ({ days }: Period) => days.flatMap(({ sections }) => sections).flatMap(({ tasks }) => tasks)

export function findTask(taskId: number | string) {
  const id = Number(taskId)
  const camp = camps.find(({ id: campId }) => campId === Math.floor(id / 10_000))
  return camp && periodsOf(camp).flatMap(tasksOf).find(task => task.taskId === id)
}

type Stage = 'waiting' | 'running' | 'ended'

export function stageOf(camp: Camp): Stage {
  const periods = periodsOf(camp)
  return periods[0]!.isArrive === 0 ? 'waiting' : periods.at(-1)!.isArrive === 1 ? 'ended' : 'running'
}

/** The day or week that is on. Before a camp there is none, after it the last one stays. */
export function currentOf(camp: Camp) {
  const periods = periodsOf(camp)
  return periods.find(({ isArrive }) => isArrive === 2) ?? periods.filter(({ isArrive }) => isArrive === 1).at(-1)
}
