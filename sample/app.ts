import type { Endpoints } from './server.ts'
import { addCoins } from './coins.ts'
import { inApp } from './home.ts'
import { tell } from './messages.ts'
import { picture } from './server.ts'

export default {
  '/api/zud/getAppKey': () => ({ appkey: 'sample-app-key' }),
  '/api/userCoin/dealCompensation': () => '',
  '/api/coinTaskNew/actionRewardCoin': ({ taskType }, learner) => {
    const isNew = !learner.coinTasks?.includes(taskType)
    learner.coinTasks = [...learner.coinTasks ?? [], taskType]
    if (isNew)
      addCoins(learner, 5, '完成任务')
    // everybody gets those for opening the app, and is told at once
    if (isNew && taskType !== 'first_login')
      tell(learner, { msgCategory: 1, msgTitle: '收到5枚青穹通宝', msgContent: '今天的任务完成了一项。' })
    return isNew ? '青穹通宝 +5' : ''
  },
  // the opening advertisement is always there, those that pop up over pages come with /sample/faults?getAdvertisementV2=popup
  '/api/open/getAdvertisementV2': ({ displayType }, _, wish) => displayType === 1
    ? { id: 1, title: '从一张桂枝汤读懂《伤寒论》', img: picture('桂枝汤', 699, 1200, '从一张桂枝汤\n读懂《伤寒论》\n\n十二讲 · 每天二十分钟'), ...inApp(1, 1), endTime: '2099-12-31 23:59:59' }
    : wish === 'popup' ? { id: displayType, img: picture('脉学', 540, 730, '岁末\n开一门新课\n\n听完第一讲，再决定'), ...inApp(1, 10) } : null,
  '/api/lectures/bannerModalViewAdd': () => true,
} satisfies Endpoints
