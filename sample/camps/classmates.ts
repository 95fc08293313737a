import type { Learner } from '../server.ts'
import type { Camp } from './camps.ts'
import type { Period } from './periods.ts'
import dayjs from 'dayjs'
import { profileOf } from '../profile.ts'
import { faceOf } from '../server.ts'
import { finishOf } from './learners.ts'
import { weekdayOf } from './periods.ts'

/** The learners who study along, the quickest first. */
export const classmates = ['早起煮粥的小陈', '周末去爬山', '青囊未满', '两站地铁', '老赵学针', '山药炒木耳', '规培第二年', '林深见鹿', '查字典的人', '芡实糕', '南方的梅雨', '花椒不麻']
  .map(alias => ({ alias, face: faceOf(alias) }))

/** When somebody finished: the hour for a day's tasks, the weekday, too, for a week's. */
const timeText = ({ type }: Camp, at: dayjs.Dayjs) => `${type ? `${weekdayOf(at)} ` : ''}${at.format('HH:mm')}`

/** Everybody who has finished a day or week, in that order. Classmates took their time between its start and the last full hour. */
export function rankingOf(camp: Camp, period: Period | undefined, learner: Learner) {
  if (!period?.isArrive)
    return []
  const { start, end } = period
  const last = end.isAfter(dayjs()) ? dayjs().startOf('hour') : end
  const span = Math.max(last.diff(start, 'minute'), 20)
  const others = classmates.slice(period.id % 4).map((mate, index, { length }) => ({ ...mate, isOwn: false, at: start.add(Math.round(span * (index + 6) / (length + 6)), 'minute') }))
  const own = finishOf(period, learner)
  const { alias, face } = profileOf(learner)
  return [...others, ...own ? [{ alias, face, isOwn: true, at: dayjs(own) }] : []]
    .sort((one, other) => one.at.diff(other.at))
    .map(({ at, ...row }, index) => ({ ...row, rank: index + 1, completeTime: timeText(camp, at) }))
}
