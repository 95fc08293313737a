import type { Endpoints, Learner } from './server.ts'
import { isAdmitted } from './admission.ts'
import { countText } from './articles.ts'
import { ofType } from './course-centre.ts'
import { saleOf } from './orders.ts'
import { faceOf, paged, picture, Refusal } from './server.ts'
import { courseOf, studyBy } from './study.ts'

/** Courses in the order in which they help each other, with their hours and why they stand there. */
const paths = [
  {
    type: 1,
    title: ['零基础入门，', '先听这三门'],
    viewCount: 18_420,
    steps: [
      [4, 2, '不用背一个字。每天早上对着窗户拍一张舌头，六天以后，你已经会“看”了。'],
      [6, 1, '八段录音，走路的时候听。先熟悉古人说话的口气，再去读整本书就不怕了。'],
      [1, 4, '到这里再翻开《伤寒论》。前四讲慢一点，抄一遍原文比多听一讲有用。'],
    ],
  },
  {
    type: 2,
    title: ['跟着季节认药'],
    viewCount: 9260,
    steps: [
      [2, 14, '不必一口气学完，到了哪个季节，就学哪一章。'],
      [29, 1, '冬天先看第一课，惊蛰以后买苗。叶子搓一搓、闻一闻，比看图认得牢。'],
      [13, 2, '认得了长在盆里的，再打开冰箱，看看天天见面的那几样。'],
    ],
  },
  {
    type: 3,
    title: ['先找准穴位，', '再动手'],
    viewCount: 5340,
    steps: [
      [31, 1, '三课讲的都是尺寸。穴位的一寸因人而异，这一步错了，后面都偏。'],
      [3, 5, '一课一条经。学完一条，用水笔在自己身上画一遍，洗澡前都来得及改。'],
      [14, 2, '古人把取穴的经验编成了歌。前两门学过了，这些句子才念得出意思。'],
    ],
  },
  {
    type: 4,
    title: ['家里有个小孩'],
    viewCount: 21_750,
    steps: [
      [36, 0.5, '先学这一门，趁孩子好好的时候。什么情况要马上去医院，第一篇就写着。'],
      [7, 2, '不用从头听，哪天遇到了，就翻哪一课。'],
    ],
  },
  {
    type: 1,
    title: ['从一个繁体字', '到一部《素问》'],
    viewCount: 2180,
    steps: [
      [23, 1, '从右往左，没有标点。先练一件事：把句子断开。'],
      [22, 1, '一篇不长的文章，拿来练断句正好。人人会背的，只是其中一小段。'],
      [24, 1, '《素问》一开篇，黄帝就问：上古的人过了百岁，动作还不衰；现在的人五十岁就衰了，为什么？'],
      [6, 1, '第二篇讲四季。前面三门慢慢读过来，这一篇可以合上书听。'],
    ],
  },
  {
    type: 2,
    title: ['把家里的药盒', '理一遍'],
    viewCount: 13_900,
    steps: [
      [28, 0.5, '先把正在吃的西药写在一张纸上，再看这四篇。建议转给爸妈。'],
      [25, 1, '同一包药，煎法不同，喝下去的也不同。拿到药包那天看最合适。'],
      [26, 1, '最后学哪些药不能放在一起。不是为了自己配药，是为了看懂药师为什么打电话来。'],
    ],
  },
  {
    type: 3,
    title: ['不用针的三门课'],
    viewCount: 16_030,
    steps: [
      [30, 1.5, '一周一节，两个月后连起来。膝盖不好，也有别的做法。'],
      [33, 0.5, '坐办公室的人可以从这里插队。'],
      [9, 1, '艾灸会烫伤人，所以放在最后。四课先讲安全，看完再点火。'],
    ],
  },
  {
    type: 4,
    title: ['规培第一年'],
    viewCount: null,
    steps: [
      [38, 1.5, '拿自己写过的病历对一对，四个毛病占了几个。'],
      [11, 1.5, '再看老先生怎么写，连划掉的字也看。每一则先自己想，再往下翻。'],
    ],
  },
].map(({ title, steps, ...path }, index) => ({
  ...path,
  id: index + 1,
  title: title.join(''),
  headline: title.join('\n'),
  steps: steps.map(([courseId, hours, why]) => ({ course: courseOf(courseId!), hours: Number(hours), why })),
}))

export const learningPaths = paths.map(({ id, type, title, viewCount, steps }) => ({ id, type, title, viewCount: viewCount && countText(viewCount), courseCount: steps.length, coverImg: picture(title, 574, 236) }))

/** The learners who have studied on each path lately, with the step that they were at. */
const recent: Record<number, [nickName: string, step: number][]> = {
  1: [['两站地铁', 0], ['早起煮粥的小陈同学今天也在认真背汤头歌诀', 2], ['南方的梅雨', 1]],
  2: [['茶馆跑堂', 0], ['枇杷黄', 1]],
  4: [['小满煮茶', 0]],
  6: [['查字典的人', 2], ['阿芬不吃辣', 0]],
}

const ads: Record<number, object> = {
  1: { coverImg: picture('大医', 699, 153, '古文读不下去？\n\n从《大医精诚》慢读开始'), linkType: 1, businessType: 1, businessId: 22 },
  2: { coverImg: picture('药箱', 699, 153, '家里的药，理过吗\n\n三门课，从药盒学起'), linkType: 1, businessType: 6, businessId: 6 },
}

function pathOf({ learningId }: { learningId: string }) {
  const path = paths.find(({ id }) => id === Number(learningId))
  if (!path)
    throw new Refusal(1001, '这条学习路径已经不在了')
  return path
}

/** By a purchase, by the year card, or because they have begun with what is open to them. */
export function hasCourse(learner: Learner, courseId: number) {
  const course = courseOf(courseId)
  return Boolean(saleOf(course, learner).courseRightSource || (studyBy(learner).lessons[courseId] && isAdmitted(course, learner)))
}

/** The paths of which the learner has a course. */
export function pathsOf(learner: Learner) {
  return paths.map(({ id: learningId, title, steps }) => ({
    learningId,
    title,
    courseCount: steps.length,
    studyCourseCount: steps.filter(({ course }) => hasCourse(learner, course.id)).length,
    coverImg: picture(title, 700, 287),
  })).filter(({ studyCourseCount }) => studyCourseCount)
}

export default {
  '/api/lectures/courseLearning': ({ type, ...page }) => paged(ofType(learningPaths, type), page),
  '/api/lectures/courseLearningPathHead': (params) => {
    const { id, title, headline, steps } = pathOf(params)
    return {
      title,
      headImg: picture(title, 750, 420, headline),
      userLearningList: (recent[id] ?? []).map(([nickName, step]) => ({ nickName, face: faceOf(nickName), courseName: steps[step]!.course.title })),
    }
  },
  '/api/lectures/courseLearningPathMiddle': (params) => {
    const { steps, viewCount } = pathOf(params)
    return { courseCount: steps.length, learningCount: countText(viewCount ?? 0), totalTime: steps.reduce((sum, { hours }) => sum + hours, 0) }
  },
  '/api/lectures/courseLearningPathAd': params => ads[pathOf(params).id],
  '/api/lectures/courseLearningInfoList': (params, learner) => pathOf(params).steps.map(({ course: { id, title, subtitle }, hours, why }) => ({
    courseId: id,
    courseName: title,
    totalTime: hours,
    courseDesc: why,
    photo: picture(title, 702, 282),
    title: subtitle,
    isPay: hasCourse(learner, id),
  })),
} satisfies Endpoints
