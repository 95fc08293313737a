import type { Endpoints } from './server.ts'
import { picture } from './server.ts'

/** The target of an in-app promotion, the same on both systems. */
export function inApp(pageType: number, pageId: number) {
  const target = JSON.stringify({ pageType, pageId })
  return { skipTo: 'inapp', iosInfo: target, androidInfo: target }
}

const banners = [
  { id: 1, subject: '桂枝汤', title: '从一张桂枝汤\n读懂《伤寒论》', below: '十二讲 · 每天二十分钟', ...inApp(1, 1) },
  { id: 8, subject: '医典', title: '一味药，一张方\n先查清楚', below: '医典 · 中药、方剂、经穴', skipTo: 'page', htmlUrl: JSON.stringify({ url: '/pages/medical-code/index' }) },
  { id: 2, subject: '夏枯草', title: '半夏生\n夏枯草枯', below: '藏在药名里的四季', skipTo: 'page', htmlUrl: JSON.stringify({ url: '/pages/find/article', params: { articleid: 19 } }) },
  { id: 3, subject: '早睡', title: '二十一天\n早睡小组', below: '今晚十一点前，一起关灯', ...inApp(3, 1) },
  { id: 4, subject: '课外读物', title: '翻开一页\n《素问》', below: '从“上古天真论”读起', ...inApp(4, 2) },
  { id: 5, subject: '素问', title: '今天读一篇\n还是听一段', below: '文章、诵读和专题，都在“发现”', skipTo: 'page', htmlUrl: JSON.stringify({ url: '/pages/find/find' }) },
  { id: 6, subject: '训练营', title: '每天一小步\n有人陪着学', below: '训练营 · 四个营正在报名', skipTo: 'page', htmlUrl: JSON.stringify({ url: '/pages/training-camp/index' }) },
  { id: 9, subject: '抄写', title: '学来的通宝\n换一本抄写本', below: '通宝商城 · 书签、挂图和课', skipTo: 'page', htmlUrl: JSON.stringify({ url: '/pages/shop/shop' }) },
  { id: 7, subject: '伤寒', title: '伤寒研读班\n教室在这里', below: '医塾的同学，从这里进', skipTo: 'page', htmlUrl: JSON.stringify({ url: '/pages/find/article', params: { articleid: 2100 } }) },
  { id: 10, subject: '药柜', title: '会员专区\n从这里进', below: '秘典、提问，还有一只转盘', ...inApp(3, 2) },
].map(({ subject, title, below, ...banner }) => ({ ...banner, title: title.replace('\n', ''), img: picture(subject, 716, 304, `${title}\n\n${below}`) }))

export default {
  '/api/homePage/homeKongListV2': () => [
    { id: 1, name: '选课中心', linkUrl: '/pages/listening/courses' },
    { id: 2, name: '经典诵读', linkUrl: '/pages/classic-reading/classic-reading' },
    { id: 3, name: '电子书', linkUrl: '/pages/book/index' },
    { id: 4, name: '训练营', linkUrl: '/pages/training-camp/index' },
  ],
  // no festival today: the home tab's bar stays white
  '/api/homePage/getBgImg': ({ bgType }) => bgType === 2 ? { bgImg: picture('四气', 750, 224, '') } : null,
  '/api/lectures/bannerList': () => ({ banners }),
  '/api/lectures/getAd': () => null,
  '/api/study/getStudyProgress': () => null,
} satisfies Endpoints
