/*
 * Tells a signed-in learner which certificate a private school class gives them, and whose name
 * belongs on it.
 */
import type { Endpoints } from '../server.ts'
import type { CertificateKind } from './certificate-drawing.ts'
import { studentNameOf } from '../orders.ts'
import { profileOf } from '../profile.ts'
import { picture, Refusal } from '../server.ts'
import { endOf } from './learners.ts'
import { findCamp, periodsOf, tasksOf } from './periods.ts'

export default {
  // a learner who has done everything that the class had to do has graduated
  '/api/privateSchool/getMyCertificate': ({ trainingCampId }, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    const camp = findCamp(trainingCampId)
    if (!camp.isSchool)
      throw new Refusal(1001, '这个营没有证书')
    // Counts the tasks of all periods, including those still ahead, so one open task keeps it at
    // 学业证明.
    const hasGraduated = periodsOf(camp).flatMap(tasksOf).every(task => endOf(task, learner))
    const kind: CertificateKind = hasGraduated ? '毕业证书' : '学业证明'
    const { name, alias } = profileOf(learner)
    // Uses || so that an empty name also falls through to the next, with the alias last.
    return { certificateStatus: hasGraduated ? 2 : 1, trainingCampName: camp.theme, certificateImg: picture(kind, 1125, 1575), userName: studentNameOf(learner) || name || alias }
  },
} satisfies Endpoints
