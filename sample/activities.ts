import type { Endpoints, Learner } from './server.ts'
import dayjs from 'dayjs'
import { weekdayOf } from './camps/periods.ts'
import orders, { paidBy } from './orders.ts'
import { profileOf } from './profile.ts'
import { paged, picture, Refusal } from './server.ts'

interface Activity {
  id: number
  name: string
  /** The Saturday it falls on, or begins on, in weeks from now. */
  week: number
  hours: string
  days?: number
  timeDesc?: string
  place: string
  placeDesc: string
  /** 1 takes sign-ups. */
  status: 1 | 2 | 3 | 4
  price: number
  people: number
  places: number
  isShowEnrollNum?: 0
  teacherIds: string
  previewCourseId?: number
  intro: string
  highlights?: string
  fee?: string
  notice: string
}

const statuses = {
  1: { text: '报名中', button: '立即报名' },
  2: { text: '名额已满', button: '名额已满' },
  3: { text: '已结束', button: '查看详情' },
  4: { text: '即将开放报名', button: '先看看' },
}

/** What an order for a place is called. */
const productType = 19

const contact = '<p>报名以后，带队老师会在三天之内打您留的电话。来不了或者要改时间，也请在电话里说。</p>'
const refund = '<li>开始前三天之内不再退费，可以请朋友替您来；更早取消，原路全退。</li>'
const noTreatment = '<li>活动只讲学问，不看病，不开方，不卖药。</li>'

const activities: Activity[] = [
  {
    id: 901,
    name: '在老药铺里待一天',
    week: 2,
    hours: '9:00—16:30',
    timeDesc: '八点四十开门签到，有热茶',
    place: '青穹医塾旧药铺',
    placeDesc: '从南院进，闻着味儿走就到了',
    status: 1,
    price: 268,
    people: 15,
    places: 24,
    teacherIds: '2',
    previewCourseId: 2,
    intro: '<p>上午站在柜台里面，下午去炮制间。二十味常用饮片，先看，再摸，再闻，最后才看名字。</p><p>不需要基础，但需要鼻子。那天要是感冒了，请把名额让出来，下回再约。</p>',
    highlights: `<ul>
<li><strong>9:00</strong>&emsp;认药斗：常一起配方的药，抽屉也挨着</li>
<li><strong>10:30</strong>&emsp;二十味饮片摆上搪瓷盘，两人一组，只许看和闻</li>
<li><strong>12:00</strong>&emsp;午饭</li>
<li><strong>13:30</strong>&emsp;看老师傅麸炒一锅山药，比比生的和炒过的</li>
<li><strong>15:00</strong>&emsp;蒙上眼睛闻五味药，认得几味算几味</li>
</ul>`,
    fee: '<p>全天课程、午饭、一只二十格的饮片标本盒，还有当天的意外险。来回路费自理。</p>',
    notice: `<ol>
<li>药材只看、只闻，不尝。</li>
<li>对花粉或粉尘过敏、最近犯过哮喘的，这次请不要来。炮制间有烟，怀孕的学员可以留在教室里看标本。</li>
${noTreatment}
${refund}
</ol>`,
  },
  {
    id: 902,
    name: '清晨一小时，念《大医精诚》',
    week: 1,
    hours: '7:30—8:30',
    place: '青穹医塾南院',
    placeDesc: '银杏树下；天冷或下雨，就挪到屋里',
    status: 1,
    price: 0,
    people: 27,
    places: 40,
    teacherIds: '7',
    intro: '<p>“凡大医治病，必当安神定志，无欲无求……”孙思邈写在《备急千金要方》卷一里的这一篇，一千三百多年来学医的人差不多都念过。</p><p>我们一句一句跟着念，念顺了再讲意思。念错了会笑，但只笑一声。</p>',
    highlights: '<ul><li>先断句，后出声</li><li>每人领一段，合起来念一遍全文</li><li>散场后食堂有粥，自己付</li></ul>',
    notice: '<ol><li>早上凉，多穿一件。</li><li>七点半准时开口，来晚了请从后面轻轻进。</li><li>不满十四岁的，请家长一起来念。</li></ol>',
  },
  {
    id: 903,
    name: '卷起袖子，找准二十个穴',
    week: 3,
    hours: '14:00—17:00',
    timeDesc: '中间歇一刻钟',
    place: '青穹医塾三号教室',
    placeDesc: '二楼，有电梯',
    status: 1,
    price: 88,
    people: 11,
    places: 16,
    teacherIds: '3',
    previewCourseId: 3,
    intro: '<p>书上写“腕横纹上二寸”，到了自己手上，二寸是多长？这个下午就做这一件事：用手指量，用水笔点，再和同桌换着找。</p><p>位置都按国家标准《经穴名称与定位》（GB/T 12346）来对。全程不下针。</p>',
    highlights: '<ul><li>十六个人，何老师每一只胳膊都会看到</li><li>学会用自己的手指量“同身寸”</li><li>每人带走一张自己画满点的手臂照片</li></ul>',
    fee: '<p>课程、水笔、十四经小挂图一张。</p>',
    notice: `<ol>
<li>请穿袖口和裤脚都卷得上去的衣服。</li>
<li>怀孕的学员可以听、可以看，请不要让人按合谷、三阴交。皮肤有伤口的地方也不按。</li>
${noTreatment}
${refund}
</ol>`,
  },
  {
    id: 904,
    name: '三天，共读太阳病上篇',
    week: 4,
    days: 3,
    hours: '8:30—17:00',
    timeDesc: '第三天中午结束',
    place: '青穹医塾藏书楼',
    placeDesc: '报名的学员可以住塾里，两人一间',
    status: 2,
    price: 1280,
    people: 30,
    places: 30,
    teacherIds: '1,7',
    previewCourseId: 1,
    intro: '<p>《伤寒论》，三天只读一篇。周老师讲医理，陶老师管字句。每天第一件事是把昨天读过的条文默写一遍，周老师自己也写。</p>',
    highlights: '<ul><li><strong>第一天</strong>&emsp;脉浮、头项强痛、恶寒：提纲一条，读一上午</li><li><strong>第二天</strong>&emsp;桂枝汤和它的煎服法</li><li><strong>第三天</strong>&emsp;各人讲一条，别人来问</li></ul>',
    fee: '<p>课程、三顿午饭、两顿晚饭、一本空白的抄书本。住宿另付，每晚九十元。</p>',
    notice: `<ol><li>请带一本您自己读过的《伤寒论》，什么版本都行。</li>${noTreatment}${refund}</ol>`,
  },
  {
    id: 905,
    name: '孩子不爱吃饭，家长来聊聊',
    week: 6,
    hours: '10:00—11:30',
    place: '青穹医塾一号教室',
    placeDesc: '隔壁有人陪孩子画画',
    status: 4,
    price: 0,
    people: 0,
    places: 50,
    isShowEnrollNum: 0,
    teacherIds: '6',
    intro: '<p>带一张孩子最近三天的饭菜记录来，写得潦草也没关系。郑老师会先问长得怎么样，再问吃了什么。</p>',
    notice: '<ol><li>孩子发烧、吐泻、体重往下掉，请先去医院，不要等到这一天。</li><li>不推荐任何开胃的药和偏方。</li></ol>',
  },
  {
    id: 906,
    name: '自然光下看舌头',
    week: -3,
    hours: '9:30—11:30',
    place: '青穹医塾东厢房',
    placeDesc: '窗户朝北，光最稳',
    status: 3,
    price: 60,
    people: 19,
    places: 20,
    teacherIds: '5',
    previewCourseId: 4,
    intro: '<p>两个小时，二十面小镜子。先看自己的，再看同桌的，最后看宋老师抽屉里那些照片。</p>',
    highlights: '<ul><li>早饭后漱口，隔半小时再看</li><li>同一条舌头，在灯下和窗前各拍一张</li></ul>',
    notice: '<ol><li>当天早上别喝咖啡，也别吃杨梅，会染色。</li></ol>',
  },
]

function timeOf({ week, hours, days = 1 }: Activity) {
  const first = dayjs().add(week, 'week').day(6)
  const last = first.add(days - 1, 'day')
  return days > 1 ? `${first.format('M月D日')}—${last.format('M月D日')} ${hours}` : `${first.format('M月D日')} ${weekdayOf(first)} ${hours}`
}

function findActivity(id: unknown) {
  const activity = activities.find(activity => activity.id === Number(id))
  if (!activity)
    throw new Refusal(500, '没有找到这个活动')
  return activity
}

function hasJoined(learner: Learner, { id }: Activity) {
  return Boolean(learner.activities?.includes(id)) || paidBy(learner).some(order => order.productType === productType && order.courseId === id)
}

/** The courses with which the learner prepares for what they have joined. */
export const previewsOf = (learner: Learner) => activities.filter(activity => hasJoined(learner, activity)).map(({ previewCourseId }) => previewCourseId)

function toCard(activity: Activity, learner: Learner) {
  const { id, name, status, price, people, places, intro, place, isShowEnrollNum = 1, previewCourseId = '' } = activity
  const isJoined = hasJoined(learner, activity)
  const { text, button } = statuses[status]
  return {
    activityId: id,
    activityName: name,
    coverImg: picture(name, 780, 440),
    activityTime: timeOf(activity),
    activityPlace: place,
    activityStatus: status,
    activityStatusDesc: text,
    buttonStatusDesc: isJoined ? '已报名' : button,
    signupStatus: isJoined ? 1 : 0,
    isShowEnrollNum,
    enrollNum: people + Number(isJoined),
    limitNum: places,
    price,
    intro,
    previewCourseId,
  }
}

function toDetail(activity: Activity, learner: Learner) {
  const { timeDesc = '', placeDesc, highlights = '', fee = '', notice, teacherIds } = activity
  const card = toCard(activity, learner)
  return {
    ...card,
    listCover: card.coverImg,
    detailStatusDesc: card.activityStatusDesc,
    activityTimeDesc: timeDesc,
    activityPlaceDesc: placeDesc,
    activityHighlights: highlights,
    feeIncludes: fee,
    contactInfo: contact,
    notice,
    teacherIds,
  }
}

/** The activity, if this learner can take a place in it. */
function toJoin({ token, activityId }: { token?: string, activityId: unknown }, learner: Learner) {
  const activity = findActivity(activityId)
  if (!token)
    throw new Refusal(100, '请先登录')
  if (hasJoined(learner, activity))
    throw new Refusal(1068, '您已经报过名了')
  return activity
}

function checkForm({ userName, phone, agreeNotice }: Record<string, unknown>, { status }: Activity) {
  if (status !== 1)
    throw new Refusal(1001, '这个活动现在不能报名')
  if (!userName || !phone || agreeNotice !== 1)
    throw new Refusal(1001, '报名信息不完整')
}

export default {
  '/api/medicalSchool/home': () => ({
    desc: '线下游学·传承中医智慧',
    bannerList: activities.filter(({ status }) => status === 1).map(activity => ({
      title: activity.name,
      subTitle: `${timeOf(activity).split(' ')[0]} · ${activity.place}`,
      img: picture(activity.name, 690, 300, ''),
      activityId: activity.id,
    })),
  }),
  '/api/medicalSchool/getMedicalSchoolList': (page, learner) => paged(activities.map(activity => toCard(activity, learner)), page),
  '/api/medicalSchool/myEnrollList': (page, learner) => {
    if (!learner.token)
      throw new Refusal(100, '请先登录')
    return paged(activities.filter(activity => hasJoined(learner, activity)).map(activity => toCard(activity, learner)), page)
  },
  '/api/medicalSchool/getMedicalSchoolDetail': ({ activityId }, learner) => toDetail(findActivity(activityId), learner),
  '/api/medicalSchool/getMedicalSchoolApplyInfo': (params, learner) => ({ ...toDetail(toJoin(params, learner), learner), phone: profileOf(learner).phone }),

  '/api/medicalSchool/signUp': (params, learner) => {
    const activity = toJoin(params, learner)
    checkForm(params, activity)
    if (activity.price)
      throw new Refusal(1001, '这个活动要付费')
    learner.activities = [...learner.activities ?? [], activity.id]
  },
  '/api/medicalSchool/preOrder': (params, learner) => {
    const { id, price } = toJoin(params, learner)
    return { activityId: id, payPrice: price }
  },
  '/api/medicalSchool/createOrder': ({ courseId, payType, amount, ...form }, learner) => {
    const activity = toJoin({ ...form, activityId: courseId }, learner)
    checkForm(form, activity)
    if (amount !== activity.price)
      throw new Refusal(1001, '价格有变化，请重新报名')
    return orders['/api/course/pay/createOrderV2']({ token: form.token, courseId, productType, payType, amount }, learner)
  },
} satisfies Endpoints
