/*
 * Keeps a learner's qualification as one status object: adding one sets 30, deleting sets 40, and
 * reading a 30 moves it on to 10, which also certifies the profile and finishes the coin task.
 */
import type { Endpoints } from './server.ts'
import { finishTask } from './coin-tasks.ts'
import { profileOf } from './profile.ts'

const certificates = ['中医执业医师资格证书', '中医执业助理医师资格证书', '中西医结合执业医师资格证书', '传统医学师承出师证书', '中医（专长）医师资格证书']

export default {
  // a look at a new submission finds it in review, the next one finds it passed;
  // with /sample/faults?getQualificationInfo=refused the browser finds it refused
  '/api/aualification/getQualificationInfo': (_, learner, wish) => {
    if (wish === 'refused')
      learner.qualification = { status: 20, reason: '证书编号看不清楚，', remark: '请在光线充足的地方重拍。' }
    // The old object is held before the swap below, so this answer still says 30. The task can be
    // finished once, so deleting and adding again pays no second time.
    const found = learner.qualification
    if (found?.status === 30) {
      learner.qualification = { status: 10 }
      profileOf(learner).isCertified = 1
      finishTask(learner, 'certification')
    }
    return found
  },
  '/api/basicsType/getBasicsTypeList': ({ type }) => type === 4 ? certificates.map((name, index) => ({ id: index + 1, name })) : [],
  '/api/aualification/dealUpload': ({ file }) => file,
  '/api/aualification/addQualification': (_, learner) => {
    learner.qualification = { status: 30 }
  },
  '/api/aualification/delQualification': (_, learner) => {
    learner.qualification = { status: 40 }
    profileOf(learner).isCertified = 0
  },
} satisfies Endpoints
