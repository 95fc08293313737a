import { picture } from './server.ts'

/** Articles and audio on one subject, chosen by the editors. What they hold is named by its identifier. */
export const topics = [
  {
    id: 1,
    title: '药柜里的误会',
    description: '湿气、枸杞、陈皮、六味地黄丸。家里最常见的几样东西，误会也最多。四篇文章各说一件，先看“什么时候别吃”，再看它能做什么。',
    articles: [24, 13, 2, 18],
    audio: [501, 504],
    countFavour: 386,
    countCollect: 1247,
  },
  {
    id: 2,
    title: '读一条，停一停',
    description: '跟着周文海老师读《伤寒论》的人，多半也会去读他写的这几篇短文。字不多，配着原文的录音更好。',
    articles: [4, 12, 27],
    audio: [302, 303, 304],
    countFavour: 214,
    countCollect: 903,
  },
  {
    id: 3,
    title: '睡前念几句',
    description: '没有文章，只有声音。从立春念到大寒，听着睡着了也不要紧。',
    articles: [],
    audio: [801, 802, 803, 804, 805, 806, 807, 808],
    countFavour: 95,
    countCollect: 412,
  },
].map(topic => ({ ...topic, photo: picture(topic.title, 690, 230) }))
