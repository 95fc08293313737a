import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { crowdOf, joinGroup, say, takeSeat } from './live-room.ts'
import { profileOf } from './profile.ts'
import { Refusal } from './server.ts'

/** A live lesson of the first course. */
export interface Live {
  id: number
  title: string
  description: string
  /** When the lesson begins, counted from now in hours. Without it, a while after the learner first sees it. */
  hours?: number
  /** The lesson's room in the chat. */
  group: string
}

export const liveLessons: Live[] = [
  { id: 31, title: '开课见面：这门课怎么学', hours: -46, group: 'meeting', description: '认识老师和同学，说说各自为什么来学伤寒。' },
  { id: 32, title: '答疑：桂枝汤的一百个“为什么”', hours: 0, group: 'questions', description: '把听课时圈出来的问题带来，老师一个一个答。' },
  { id: 33, title: '共读：喝下桂枝汤以后', group: 'reading', description: '只读方后的那一段服法：喝粥、盖被、看汗。带上书，跟着老师出声读两遍。' },
  { id: 34, title: '结课：一起画一张六经地图', hours: 50, group: 'ending', description: '准备一张白纸、一支笔，我们从太阳画到厥阴。' },
]

function timesOf({ hours }: Live, learner: Learner) {
  learner.liveStart ??= dayjs().add(12, 'minute').startOf('minute').valueOf()
  const start = hours === undefined ? dayjs(learner.liveStart) : dayjs().add(hours, 'hour').startOf('hour')
  const end = start.add(90, 'minute')
  return { start, end, liveStatus: dayjs().isBefore(start) ? 0 : dayjs().isBefore(end) ? 1 : 2 }
}

/** A live lesson as the course's contents name it. It can be entered half an hour before it begins. */
export function toLive(live: Live, { id: courseId, teacher }: { id: number, teacher: string }, learner: Learner) {
  const { start, end, liveStatus } = timesOf(live, learner)
  return {
    isUnlocked: dayjs().add(30, 'minute').isAfter(start),
    liveSession: {
      id: live.id,
      courseId,
      title: live.title,
      description: live.description,
      lecturer: `${teacher}，主讲《伤寒论十二讲》。`,
      liveStatus,
      plannedStartTime: start.format('YYYY-MM-DD HH:mm:ss'),
      plannedEndTime: end.format('YYYY-MM-DD HH:mm:ss'),
      playUrl: '/sample/live/film.m3u8',
      imGroupId: live.group,
    },
  }
}

function findLive(sessionId: number | string) {
  const live = liveLessons.find(({ id }) => id === Number(sessionId))
  if (!live)
    throw new Refusal(1001, '这节直播已经不在了')
  return live
}

/** When each learner was last heard of in a room. */
const watchers = new Map<string, number>()

function countWatchers(group: string) {
  const here = [...watchers].filter(([place, time]) => place.startsWith(`${group} `) && time > Date.now() - 45_000)
  return here.length + crowdOf(group)
}

const signature = 'sample-signature'

export default {
  '/api/live/session/onlineCount': ({ sessionId }, learner) => {
    const live = findLive(sessionId)
    return { liveStatus: timesOf(live, learner).liveStatus, onlineCount: countWatchers(live.group) }
  },
  '/api/live/session/watch/heartbeat': ({ sessionId, token }) => {
    watchers.set(`${findLive(sessionId).group} ${token}`, Date.now())
    return true
  },
  '/api/live/session/detail': ({ sessionId }) => ({ id: findLive(sessionId).id, replayUrl: '/sample/media/live-lesson.m3u8' }),
  '/api/live/userSig': ({ token }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    return { sdkAppId: 0, userId: `learner-${profileOf(learner).userId}`, userSig: signature }
  },

  // the chat service
  '/signIn': ({ userId, userSig, profile }) => {
    if (userSig !== signature)
      throw new Refusal(70001, '签名不对')
    return takeSeat(userId, profile.nick, profile.avatar)
  },
  '/joinGroup': ({ seat, group }) => joinGroup(seat, group),
  '/sendMessage': ({ seat, group, text, id }) => {
    const sequence = say(seat, group, text, id)
    if (!sequence)
      throw new Refusal(10007, '不在这个群里')
    return sequence
  },
} satisfies Endpoints
