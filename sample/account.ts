import type { Endpoints, Learner } from './server.ts'
import { coinsOf } from './coins.ts'
import { countUsable } from './coupons.ts'
import { courses } from './courses.ts'
import { countCollected } from './marks.ts'
import { saleOf } from './orders.ts'
import { profileOf } from './profile.ts'
import { purseOf } from './purse.ts'
import { picture } from './server.ts'
import { checkCode } from './sign-in.ts'
import { lessonsOf } from './study.ts'

const about = `
<p>青穹中医是一款学习中医的应用。临床和教学一线的老师，在这里讲经典、本草、方剂、针灸，也讲看病时的思路。每天学一点就好。</p>
<p><img src="${picture('青穹中医 关于我们', 716, 320)}" width="716" height="320" alt=""></p>
<h2>在这里可以做什么</h2>
<ul>
  <li>听课、看课，从入门学到临证；</li>
  <li>查药材、方剂、穴位和病症，随查随学；</li>
  <li>读医书，听诵读，把经典放进通勤的路上；</li>
  <li>加入训练营，和同学一起写作业、互相点评。</li>
</ul>
<h2>请留意</h2>
<p>这里教的是读懂中医，不是给自己开方。药物、针刺和艾灸都有不适合的人，怀孕的人和孩子尤其要先问医生。胸痛、喘不上气、神志不清、大量出血，请直接拨打120。</p>`

/** Of the membership that the app does not know by heart. */
const agreement = `
<h2>青穹会员协议</h2>
<p>青穹会员由账号本人使用，从付款成功的时候开始。能享有什么，以“会员权益说明”和付款页面写的为准。</p>
<p>会员学习课程，按会员价付费；页面上标着“会员免费”的，不另收费。训练营和实物商品不在其中。</p>
<p>课程、秘典和医案都是学习资料，不能代替看病。身体不舒服，请先去看医生。</p>
<p>请不要出借账号，也不要录制、传播会员内容。有疑问时，请联系在线客服。</p>`

// /sample/faults?checkUpdate=none and =forced change what the browser is offered
const updates: Record<string, object> = {
  none: { isUpdate: false },
  forced: { isForce: 1 },
}

/** What the learner has paid for. */
function rightsOf(learner: Learner) {
  const { isVip, isSecretVip } = profileOf(learner)
  return {
    isRedadeVip: isVip,
    // everybody begins at the first level
    vipLevel: isVip,
    isVuRiviVip: isSecretVip,
    secretList: [],
    userCourseList: courses
      .filter(course => saleOf(course, learner).hasCourseBuyoutRight)
      .map(course => ({ courseName: course.title, courseImg: course.photo, isFinish: lessonsOf(course, learner).every(({ isFinished }) => isFinished === 1) ? 1 : 0 })),
  }
}

export default {
  '/api/personCenter/getMyUser': ({ device = 'android' }, learner) => ({
    ...profileOf(learner),
    formatAccount: purseOf(learner, device).toFixed(2),
    couponNum: countUsable(learner),
    tongBaoNum: coinsOf(learner),
  }),

  '/api/personCenter/getAboutInfo': ({ type }) => ({ about: type === 2 ? agreement : about }),
  '/api/zud/checkUpdate': (_, __, wish = '') => ({
    isUpdate: true,
    isPersist: 0,
    isForce: 0,
    path: 'https://example.com/',
    updateTitle: '发现新版本',
    updateDescription: '离线下载更快、更省空间；修复了一些问题',
    ...updates[wish],
  }),

  '/api/login/logout': () => true,
  '/api/login/getLogoutStatus': (_, learner) => Boolean(learner.isLeaving),
  '/api/login/logoutPreInfo': (_, learner) => ({ phone: profileOf(learner).phone, collectCount: countCollected(learner), studyTime: 0, unFinishReadCount: 0 }),
  '/api/login/getUserRightsInfo': ({ code }, learner) => {
    checkCode(profileOf(learner).phone, code)
    return rightsOf(learner)
  },
  '/api/login/logoutApplication': (_, learner) => (learner.isLeaving = true),
  '/api/login/cancelLogout': (_, learner) => {
    learner.isLeaving = false
  },
} satisfies Endpoints
