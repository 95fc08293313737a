import type { Endpoints, Learner } from './server.ts'

/** What the user server knows of a learner. Every subject reads and changes this one record. */
export function profileOf(learner: Learner) {
  learner.profile ??= {
    userId: Number(learner.token.replace(/\D/g, '').slice(-9)) || 1,
    phone: '13800000000',
    alias: '小荷',
    face: '',
    name: '',
    sex: 0,
    formatBirth: '',
    isVip: 0,
    isSecretVip: 0,
    isCertified: 0,
    coinNum: 120,
    couponNum: 2,
  }
  return learner.profile as Record<string, any>
}

export default {
  '/api/personCenter/getMyUser': (_, learner) => profileOf(learner),
  '/api/personCenter/getUserYearCardRole': (_, learner) => profileOf(learner).yearCard ?? null,
} satisfies Endpoints
