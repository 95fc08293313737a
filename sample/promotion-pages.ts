import type { Endpoints } from './server.ts'
import { picture, Refusal } from './server.ts'

/** Where a picture or a button leads. */
interface Link { linkType: number, pageType?: number, courseId?: number, courseName?: string, url?: string, params?: string }

interface Promotion {
  id: number
  title: string
  /** What its card shows. */
  subject: string
  pictures: { subject: string, text: string, link?: Link }[]
  bottom?: { title: string, color: string, link: Link }
}

/** A page for which there is a kind: 1 a course, 2 a product, 4 a book, 5 a camp, 6 a path, 7 a school activity, else another promotion. */
const toKind = (pageType: number, courseId: number): Link => ({ linkType: 1, pageType, courseId })
const toPage = (url: string, params = {}): Link => ({ linkType: 3, params: JSON.stringify({ url, params }) })
const toBundle = (courseId: number, courseName: string): Link => ({ linkType: 4, courseId, courseName })

const promotions: Promotion[] = [
  {
    id: 1,
    title: '二十一天早睡小组',
    subject: '早睡',
    pictures: [
      { subject: '早睡', text: '二十一天\n早睡小组\n\n不用报名，今晚十一点关灯就算参加' },
      { subject: '七十二候', text: '凌晨三点\n还醒着\n\n先读这一篇', link: toPage('/pages/find/article', { articleid: 30 }) },
      { subject: '抄写', text: '睡不着的人\n先记七天\n\n一周以后，日记会告诉你很多', link: toKind(1, 34) },
    ],
    bottom: { title: '从今晚的睡眠日记开始', color: '#4b6c78', link: toKind(1, 34) },
  },
  {
    id: 2,
    title: '会员专区',
    subject: '药柜',
    pictures: [
      { subject: '药柜', text: '秘典会员专区\n\n老师们压在抽屉里的话', link: toPage('/pages/secret-code/index') },
      { subject: '病案', text: '秘典推荐\n\n不知道先看哪篇，就从这里翻', link: toPage('/pages/secret-code/explain') },
      { subject: '读方', text: '问小编一个问题\n\n写清楚一点，老师才好回答', link: toPage('/pages/secret-code/question') },
      { subject: '一两', text: '通宝抽奖\n\n学来的通宝，转一转', link: toPage('/pages/turntable/index') },
      { subject: '大医', text: '会员权益说明\n\n十二样，一张一张翻', link: toPage('/pages/my/membership-rules/membership-rules', { type: 1 }) },
      { subject: '写这本书', text: '会员协议\n\n加入以前，请先读一遍', link: toPage('/pages/my/membership-rules/agreement') },
      { subject: '菊花茶', text: '咨询建议\n\n用着不顺手，告诉我们', link: toPage('/pages/my/consulting/consulting') },
    ],
    bottom: { title: '看看别的活动', color: '#936232', link: toPage('/pages/activity/activity-center') },
  },
  {
    id: 3,
    title: '成套学',
    subject: '煎药',
    pictures: [
      { subject: '煎药', text: '厨房里的\n两门课\n\n把药煎对，再认认能当菜的药材', link: toBundle(25, '厨房里的两门课') },
      { subject: '药箱', text: '家里的药\n和孩子\n\n两门免费课，一次领走', link: toBundle(28, '家里的药和孩子') },
      { subject: '艾灸', text: '先学安全\n再点艾条\n\n送艾条、灭火筒和书签', link: toBundle(9, '先学安全，再点艾条') },
    ],
  },
  {
    id: 4,
    title: '从哪里开始',
    subject: '一篇序',
    pictures: [
      { subject: '桂枝汤', text: '听一门课\n\n《伤寒论》十二讲', link: toKind(1, 1) },
      { subject: '合谷', text: '挂一张图\n\n十四经循行挂图', link: toKind(2, 301) },
      { subject: '素问', text: '读一本书\n\n《素问》，一天一篇', link: toKind(4, 2) },
      { subject: '陈皮', text: '进一个营\n\n三周，认识厨房里的药', link: toKind(5, 12) },
      { subject: '零基础', text: '走一条路\n\n零基础，先听这三门', link: toKind(6, 1) },
      { subject: '药铺', text: '出一趟门\n\n在老药铺里待一天', link: toKind(7, 901) },
      { subject: '早睡', text: '早一点睡\n\n二十一天早睡小组', link: toKind(3, 1) },
      { subject: '六经', text: '看一张图\n\n《伤寒论》六经病的“欲解时”', link: { linkType: 2, url: picture('六经病的欲解时', 360, 360) } },
    ],
  },
  {
    id: 5,
    title: '付款以后会看到什么',
    subject: '一两',
    pictures: [
      { subject: '大医', text: '付成了\n\n这一页只给您看看样子，没有真的付款', link: toPage('/pages/my/membership-rules/success', { current: 1 }) },
      { subject: '湿气', text: '没付成\n\n也是样子，不用担心', link: toPage('/pages/my/membership-rules/error') },
    ],
  },
]

export default {
  '/api/lectures/getActivityPromote': ({ id }) => {
    const promotion = promotions.find(promotion => promotion.id === Number(id))
    if (!promotion)
      throw new Refusal(1001, '这个活动已经结束了')
    const { title, pictures, bottom } = promotion
    const { linkType: bottomLinkType, ...link } = bottom?.link ?? {}
    return {
      id: 100 * promotion.id,
      activityTitle: title,
      imgList: pictures.map(({ subject, text, link }, index) => ({ linkType: 3, ...link, id: 100 * promotion.id + index + 1, linkImg: picture(subject, 750, 330, text) })),
      bottomTitle: bottom?.title ?? '',
      bottomColor: bottom?.color ?? '',
      bottomLinkType,
      ...link,
    }
  },
  '/api/lectures/activityPromoteClick': () => true,
  '/api/homePage/themeCenterList': () => promotions.map(({ id, title, subject }) => ({ id, activityTitle: title, coverImg: picture(subject, 332, 172) })),
} satisfies Endpoints
