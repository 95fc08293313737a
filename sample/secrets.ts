import type { Secret } from './secrets-written.ts'
import type { Endpoints, Learner } from './server.ts'
import { noteVisit } from './browsing-history.ts'
import { secretsBoughtBy } from './mall.ts'
import { countMarks, markOf, setMark } from './marks.ts'
import { isRegular, profileOf } from './profile.ts'
import { categories, secrets } from './secrets-written.ts'
import { findLearner, paged, picture, Refusal } from './server.ts'
import { sounds, timeText } from './study.ts'
import { teachers } from './teachers.ts'

const cates = Object.entries(categories).map(([title, parts], index) => ({ cateId: index + 1, title, parts }))
const partsOf = (cateId: unknown) => (cates.find(cate => cate.cateId === Number(cateId))?.parts ?? []).map((twoTitle, index) => ({ twoCateId: Number(cateId) * 10 + index, twoTitle }))

const teacherOf = ({ teacher }: Secret) => teachers.find(({ name }) => name === teacher)!

/** An entry as lists show it. */
export function toSecret(secret: Secret) {
  const { id, title, cover, content, countView } = secret
  const { name, position, photo } = teacherOf(secret)
  return { secretId: id, title, coverPhoto: cover && picture(cover, 122, 122), content, countView, teacherName: name, position, headPortrait: photo }
}

/** Calls about the library name the learner by their number. */
const readerOf = ({ userId }: { userId?: number | string }) => findLearner(userId ? `token-${userId}` : '')

/** What they have bought at the mall, and somebody who has been here for long also one by one. */
const boughtBy = (learner: Learner) => [...isRegular(learner) ? [12, 18] : [], ...secretsBoughtBy(learner)]

const usefulTo = (id: unknown) => `secret-useful-${id}`
const collectedBy = (id: unknown) => `secret-collected-${id}`

interface Order { flag?: number | string, cateId?: number | string, twoCateId?: number | string, teacherId?: number | string }

/** The entries in the order of a list. */
function listed({ flag = 0, cateId, twoCateId, teacherId }: Order, learner: Learner) {
  const part = partsOf(cateId).find(part => part.twoCateId === Number(twoCateId))?.twoTitle
  const cate = cates.find(cate => cate.cateId === Number(cateId))?.title
  const rows = secrets.filter(secret => (!cate || secret.cate === cate) && (!part || secret.part === part) && (!teacherId || teacherOf(secret).id === Number(teacherId)))
  switch (Number(flag)) {
    case 1: return [...rows].sort((one, other) => other.countView - one.countView)
    case 2: return rows.filter(({ id }) => markOf(learner, collectedBy(id)) === 0)
    case 3: return rows.filter(({ id }) => boughtBy(learner).includes(id))
    default: return rows
  }
}

function findSecret(id: unknown) {
  const secret = secrets.find(secret => secret.id === Number(id))
  if (!secret)
    throw new Refusal(1001, '这则秘典已经不在了')
  return secret
}

function reactionsTo({ id, useful, collected }: Secret, learner: Learner) {
  return {
    isUseful: markOf(learner, usefulTo(id)),
    countUseful: countMarks(learner, usefulTo(id), useful),
    isCollect: markOf(learner, collectedBy(id)),
    countCollect: countMarks(learner, collectedBy(id), collected),
  }
}

function soundOf({ music }: Secret) {
  if (!music)
    return {}
  const [name, audioName] = music
  return { audioUrl: `/sample/media/${name}.mp3`, audioName, duration: timeText(sounds.find(([sound]) => sound === name)![1]) }
}

/** What the editors recommend, by theme. */
const specials = [
  { title: '只记得半句的名言', subject: '素问', entries: [6, 7, 16, 17] },
  { title: '药箱和厨房里的“国老”', subject: '药柜', entries: [9, 10, 8] },
].map(({ title, subject, entries }) => {
  const chosen = entries.map(findSecret)
  return {
    title,
    background: picture(subject, 686, 96, ''),
    listTeacher: [...new Set(chosen.map(teacherOf))].map(teacher => ({
      id: teacher.id,
      headPortrait: teacher.photo,
      teacherName: teacher.name,
      position: teacher.position,
      teacherSecretList: chosen.filter(secret => teacherOf(secret) === teacher).map(({ id, title, content }) => ({ secretId: id, title, content })),
    })),
  }
})

const toPage = (url: string) => ({ skipTo: 'page', htmlUrl: JSON.stringify({ url }) })
const tiles: Record<number, object> = {
  4: { id: 41, title: '秘典推荐', img: picture('素问', 340, 180, '不可不看\n\n编辑挑的七则'), ...toPage('/pages/secret-code/explain') },
  5: { id: 51, title: '向编辑提问', img: picture('抄写', 340, 180, '您也来问\n\n写给编辑'), ...toPage('/pages/secret-code/question') },
}

export default {
  '/api/secret/getSecretHomeV1': (_, learner) => ({
    isSecretVip: learner.token ? profileOf(learner).isSecretVip : 0,
    listSecretCateRecommend: cates.map(({ cateId, title }) => ({ cateId, title, photo: picture(`@${title}`, 112, 112) })),
  }),
  '/api/secret/getSecretCateList': () => cates.map(({ cateId, title }) => ({ cateId, title })),
  '/api/secret/getSecretTwoCateList': ({ cateId }) => partsOf(cateId),
  '/api/secret/getSecretPage': params => paged(listed(params, readerOf(params)).map(toSecret), params),
  '/api/secret/getTeacherSecretPage': ({ teacherId, secretId, ...page }, learner) =>
    paged(listed({ teacherId }, learner).filter(({ id }) => id !== Number(secretId)).map(toSecret), page),
  '/api/secret/getHomeSecretRegion': () => ({ listSecret: secrets.slice(-5).reverse().map(toSecret), listSecretSpecial: specials }),
  '/api/secret/getSecretAd': ({ bannerType }) => tiles[bannerType],
  '/api/secret/getSecretSpecialBackground': () => ({ color: '#F3E6D4', background: picture('药柜', 750, 420, '老师们\n答过的问题\n\n从这几则读起') }),
  '/api/secret/getSecretSpecialList': () => specials,

  '/api/secret/getSecretDetail': (params) => {
    const secret = findSecret(params.secretId)
    const learner = readerOf(params)
    const { id, remark, reference } = secret
    const { id: teacherId } = teacherOf(secret)
    return {
      ...toSecret(secret),
      remark,
      reference,
      ...soundOf(secret),
      isPay: boughtBy(learner).includes(id) ? 1 : 0,
      playDuration: learner.secretPlaces?.[id] ?? 0,
      ...reactionsTo(secret, learner),
      teacherId,
      teacherSecretNum: listed({ teacherId }, learner).length - 1,
    }
  },
  '/api/secret/getPreOrNextSecret': ({ secretId, ...order }, learner) => {
    const rows = listed(order, learner)
    const place = rows.findIndex(({ id }) => id === Number(secretId))
    return { nextSecretId: place < 0 ? null : rows[place + 1]?.id ?? null }
  },
  '/api/secret/addViewCount': (params) => {
    const { id, title } = findSecret(params.secretId)
    noteVisit(readerOf(params), { flag: 1, id, title })
    return id * 1000
  },
  '/api/secret/dealUseful': ({ secretId, status }, learner) => {
    setMark(learner, usefulTo(secretId), status)
    return { totalUseful: reactionsTo(findSecret(secretId), learner).countUseful }
  },
  '/api/secret/dealCollect': ({ secretId, status }, learner) => {
    setMark(learner, collectedBy(secretId), status)
    const { isCollect, countCollect: totalCollect } = reactionsTo(findSecret(secretId), learner)
    return { isCollect, totalCollect }
  },
  '/api/data/secretPlayProgress': (params) => {
    const learner = readerOf(params)
    // what was heard to its end begins anew
    learner.secretPlaces = { ...learner.secretPlaces, [params.secretId]: params.playProcess === 100 ? 0 : Math.floor(params.duration) }
  },
} satisfies Endpoints
