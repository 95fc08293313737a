import type { Endpoints } from './server.ts'
import { courses } from './courses.ts'
import { profileOf } from './profile.ts'
import { picture } from './server.ts'
import { checkCode } from './sign-in.ts'

const about = `
<p>青穹中医是一款学习中医的应用。我们请临床与教学一线的老师，把经典、本草、方剂、针灸和临证经验讲成听得懂、用得上的课，陪你每天学一点。</p>
<p><img src="${picture('青穹中医 关于我们', 716, 320)}" width="716" height="320" alt=""></p>
<h2>在这里可以做什么</h2>
<ul>
  <li>听课、看课，跟着名师从入门学到临证；</li>
  <li>查药材、方剂、穴位和病症，随查随学；</li>
  <li>读医书，听诵读，把经典放进通勤的路上；</li>
  <li>加入训练营，和同学一起写作业、互相点评。</li>
</ul>
<h2>请留意</h2>
<p>课程和资料供学习参考，不能代替医生的诊断。身体不适时，请及时就医。</p>`

// /sample/faults?checkUpdate=none and =forced change what the browser is offered
const updates: Record<string, object> = {
  none: { isUpdate: false },
  forced: { isForce: 1 },
}

/** The last digit of the phone number chooses: 0 has paid for nothing, 1 to 6 is a member of that level, the others of the 秘典 zone. */
function rightsOf(phone: string) {
  const digit = Number(phone.slice(-1))
  const isMember = digit >= 1 && digit <= 6
  return {
    isRedadeVip: isMember ? 1 : 0,
    vipLevel: isMember ? digit : 0,
    isVuRiviVip: digit > 6 ? 1 : 0,
    secretList: digit ? ['小儿夜啼，灯心草一味', '久咳不愈的三个细节'] : [],
    userCourseList: digit ? courses.slice(0, 3).map(({ title, photo }, index) => ({ courseName: title, courseImg: photo, isFinish: index % 2 })) : [],
  }
}

export default {
  '/api/personCenter/getAboutInfo': () => ({ about }),
  '/api/zud/checkUpdate': (_, __, wish = '') => ({
    isUpdate: true,
    isPersist: 0,
    isForce: 0,
    path: 'https://example.com/',
    updateTitle: '发现新版本',
    updateDescription: '听课可以记笔记了；离线下载更快、更省空间；修复了一些问题',
    ...updates[wish],
  }),

  '/api/login/logout': () => true,
  '/api/login/getLogoutStatus': (_, learner) => Boolean(learner.isLeaving),
  '/api/login/logoutPreInfo': (_, learner) => ({ phone: profileOf(learner).phone, collectCount: 12, studyTime: 36, unFinishReadCount: 2 }),
  '/api/login/getUserRightsInfo': ({ code }, learner) => {
    const { phone } = profileOf(learner)
    checkCode(phone, code)
    return rightsOf(phone)
  },
  '/api/login/logoutApplication': (_, learner) => (learner.isLeaving = true),
  '/api/login/cancelLogout': (_, learner) => {
    learner.isLeaving = false
  },
} satisfies Endpoints
