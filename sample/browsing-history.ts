import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { articles, dayText } from './articles.ts'
import { isRegular } from './profile.ts'
import { secrets } from './secrets-written.ts'
import { paged, Refusal } from './server.ts'

interface Visit {
  /** 0 is an article, 1 an entry of the 秘典. */
  flag: number
  id: number
  title: string
  photo?: string
  /** In milliseconds. */
  time: number
}

/** When somebody has read who has been here for long, and how much at a time. The server's first page ends within a day. */
const readings: [daysAgo: number, time: string, count: number][] = [
  [0, '07:42', 2],
  [1, '21:15', 3],
  [1, '12:30', 1],
  [2, '22:04', 4],
  [4, '21:40', 3],
  [4, '20:10', 2],
  [5, '21:48', 4],
  [5, '21:20', 3],
  [5, '08:05', 2],
  [9, '19:36', 3],
]

function past(): Visit[] {
  const secret = secrets.map(({ id, title }) => ({ flag: 1, id, title }))
  // an entry of the 秘典 after every fourth article
  const items = articles.flatMap(({ id, title, photo }, index) => [{ flag: 0, id, title, photo }, ...index % 4 === 3 ? secret.splice(0, 1) : []])
  return readings.flatMap(([daysAgo, time, count]) => {
    const [hour, minute] = time.split(':').map(Number) as [number, number]
    return items.splice(0, count).map(item => ({ ...item, time: dayjs().subtract(daysAgo, 'day').hour(hour).minute(minute).valueOf() }))
  })
}

/** The latest first. */
const visitsOf = (learner: Learner): Visit[] => learner.visits ??= isRegular(learner) ? past() : []

const dayOf = (time: number) => dayjs(time).startOf('day')

/** Remembers what a learner has opened, once a day. */
export function noteVisit(learner: Learner, item: Omit<Visit, 'time'>) {
  if (!learner.token)
    return
  const time = Date.now()
  const others = visitsOf(learner).filter(visit => visit.flag !== item.flag || visit.id !== item.id || !dayOf(visit.time).isSame(dayOf(time)))
  learner.visits = [{ ...item, time }, ...others]
}

function groupBy<Item>(items: Item[], name: (item: Item) => string) {
  const groups = new Map<string, Item[]>()
  for (const item of items)
    groups.set(name(item), [...groups.get(name(item)) ?? [], item])
  return [...groups]
}

export default {
  // a page holds so many items, in however many days
  '/api/browseRecord/getBrowseRecordPage': (page, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    const { records, ...counts } = paged(visitsOf(learner), page)
    const days = groupBy(records, ({ time }) => dayText(dayjs().startOf('day').diff(dayOf(time), 'day')))
    return { ...counts, records: days.map(([viewDate, visits]) => ({
      viewDate,
      listTime: groupBy(visits, ({ time }) => dayjs(time).format('HH:mm')).map(([viewTime, visits]) => (
        { viewDate, viewTime, listBrowseRecord: visits.map(({ flag, id, title, photo = '' }) => ({ flag, id, title, photo })) })),
    })) }
  },
} satisfies Endpoints
