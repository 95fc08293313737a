import type { Endpoints } from './server.ts'
import { picture } from './server.ts'

export default {
  '/api/zud/getAppKey': () => ({ appkey: 'sample-app-key' }),
  '/api/userCoin/dealCompensation': () => '',
  '/api/coinTaskNew/actionRewardCoin': ({ taskType }, learner) => {
    const isNew = !learner.coinTasks?.includes(taskType)
    learner.coinTasks = [...learner.coinTasks ?? [], taskType]
    return isNew ? '青穹通宝 +5' : ''
  },
  '/api/open/getAdvertisementV2': () => ({
    id: 1,
    img: picture('冬至一阳生', 699, 1200),
    skipTo: 'inapp',
    iosInfo: '{"pageType":1,"pageId":1}',
    androidInfo: '{"pageType":1,"pageId":1}',
    endTime: '2099-12-31 23:59:59',
  }),
  '/api/lectures/bannerModalViewAdd': () => true,
} satisfies Endpoints
