import type { Endpoints } from './server.ts'
import { picture } from './server.ts'

/** The target of an in-app banner, the same on both systems. */
function inApp(pageType: number, pageId: number) {
  const target = JSON.stringify({ pageType, pageId })
  return { skipTo: 'inapp', iosInfo: target, androidInfo: target }
}

const banners = [
  { id: 1, plant: '甘草', title: '从一张桂枝汤\n读懂《伤寒论》', subtitle: '十二讲 · 每天二十分钟', ...inApp(1, 1) },
  { id: 2, plant: '夏枯草', title: '半夏生\n夏枯草枯', subtitle: '藏在药名里的四季', skipTo: 'page', htmlUrl: JSON.stringify({ url: '/pages/find/article', params: { articleid: 19 } }) },
  { id: 3, plant: '远志', title: '二十一天\n早睡小组', subtitle: '今晚十一点前，一起关灯', ...inApp(3, 1) },
  { id: 4, plant: '紫苏', title: '翻开一页\n《本草纲目》', subtitle: '和李时珍一起认草木', ...inApp(4, 4) },
].map(({ plant, ...banner }) => ({ ...banner, img: picture(plant, 716, 304, true) }))

export default {
  '/api/homePage/homeKongListV2': () => [
    { id: 1, name: '选课中心', linkUrl: '/pages/listening/courses' },
    { id: 2, name: '经典诵读', linkUrl: '/pages/classic-reading/classic-reading' },
    { id: 3, name: '电子书', linkUrl: '/pages/book/index' },
  ],
  // no festival today: the bar stays white
  '/api/homePage/getBgImg': () => null,
  '/api/lectures/bannerList': () => ({ banners }),
  '/api/lectures/getAd': () => null,
} satisfies Endpoints
