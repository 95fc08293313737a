import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { areas } from './areas.ts'
import { Refusal } from './server.ts'

/** The cards of those who sign in with these numbers: on trial, and near the end of the year. */
const cards: Record<string, { roleType: number, days: number }> = {
  'token-13900000001': { roleType: 2, days: 5 },
  'token-13900000002': { roleType: 1, days: 20 },
}

function cardOf({ token }: Learner) {
  const { roleType, days } = cards[token] ?? {}
  return roleType && { roleType, expirationDate: dayjs().add(days!, 'day').format('YYYY.MM.DD') }
}

/** What the user server knows of a learner. Every subject reads and changes this one record. */
export function profileOf(learner: Learner) {
  learner.profile ??= {
    userId: Number(learner.token.replace(/\D/g, '').slice(-15)) || 1,
    phone: '13800000000',
    alias: '小荷',
    face: '',
    name: '',
    sex: 0,
    formatBirth: '',
    isVip: cards[learner.token]?.roleType === 1 ? 1 : 0,
    yearCard: cardOf(learner),
    isSecretVip: 0,
    isCertified: 0,
  }
  return learner.profile as Record<string, any>
}

/** Whoever signs in with 13900000000 has been here for long, and finds what they have done. */
export const isRegular = ({ token }: Learner) => token === 'token-13900000000'

const dictionaries: Record<string, string> = {
  'COMPANY ': '公立医院 民营医院 中医馆或诊所 社区卫生服务中心 乡镇卫生院或村卫生室 药店或药企 院校或研究机构 养生保健机构 其他',
  'PROFESSIONAL': '中医执业医师 中医助理医师 中西医结合医师 西医执业医师 乡村医生 药师 护士 中医药院校学生 师承学员 中医爱好者 其他职业',
  'TREAT_TYPE': '方药 针刺 艾灸 推拿 拔罐 刮痧 耳穴 导引 食疗 其他',
}

export default {
  '/api/personCenter/getUserYearCardRole': ({ token }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    return profileOf(learner).yearCard ?? { canBuyTrial: true }
  },

  '/api/personCenter/getUserInfoDetail': (_, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    const { provinceId, cityId, countyId, ...detail } = profileOf(learner)
    return detail
  },
  '/api/personCenter/updateUserV1': ({ token, deviceType, birth, ...changes }, learner) => {
    if (!token)
      throw new Refusal(100, '请先登录')
    Object.assign(profileOf(learner), changes, { formatBirth: birth.replace(/(....)(..)(..)/, '$1.$2.$3') })
  },
  '/api/personCenter/dealUploadFace': ({ file }) => file,
  '/api/basicsType/getSelectDictList': ({ dictType }) =>
    dictionaries[dictType]?.split(' ').map((dictValue, index) => ({ dictKey: index + 1, dictValue })) ?? [],
  '/api/zud/area': () => areas,
} satisfies Endpoints
