import type { Endpoints } from './server.ts'
import { inApp } from './home.ts'
import { picture } from './server.ts'

export default {
  '/api/zud/getAppKey': () => ({ appkey: 'sample-app-key' }),
  '/api/userCoin/dealCompensation': () => '',
  // the opening advertisement is always there, those that pop up over pages come with /sample/faults?getAdvertisementV2=popup
  '/api/open/getAdvertisementV2': ({ displayType }, _, wish) => displayType === 1
    ? { id: 1, title: '从一张桂枝汤读懂《伤寒论》', img: picture('桂枝汤', 699, 1200, '从一张桂枝汤\n读懂《伤寒论》\n\n十二讲 · 每天二十分钟'), ...inApp(1, 1), endTime: '2099-12-31 23:59:59' }
    : wish === 'popup' ? { id: displayType, img: picture('脉学', 540, 730, '今晚\n开一门新课\n\n听完第一讲，再决定'), ...inApp(1, 10) } : null,
  '/api/lectures/bannerModalViewAdd': () => true,
} satisfies Endpoints
