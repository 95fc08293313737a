import type { Post } from './posts.ts'
import type { Endpoints, Learner } from './server.ts'
import { articles, dayText } from './articles.ts'
import { deletePost, likePost, postsFor } from './posts.ts'
import { findLearner, paged, Refusal } from './server.ts'

interface Remark extends Post {
  /** The editor's answer. */
  reply?: string
  /** Is about this article, and stands only there. */
  article?: number
  istop?: 0 | 1
}

const remarks: Remark[] = [
  {
    alias: '半夏一盏灯',
    content: '在药房上班，每天午休看一篇。以前只会照方抓药，现在抓到哪一味，心里会多问一句：它为什么在这里？',
    likes: 326,
    reply: '多问的这一句，就是入门。抓药时碰到的疑问，欢迎写给我们。',
    istop: 1,
    isSecretVIP: 1,
    isShow: 1,
  },
  { content: '先收藏，周末再读一遍，把不懂的地方圈出来。', likes: 2 },

  { article: 1, alias: '周一不想起', content: '原来我是“周末反而有劲”的那一种。周一早上的我，谢谢你们没有说我懒。', likes: 218 },
  {
    article: 1,
    alias: '芡实糕',
    content: '照着镜子看了，舌边真有一圈牙印。约了下周的门诊，先把冰美式停了。',
    likes: 76,
    reply: '先看医生，再谈吃什么，这个次序很对。',
    isVIP: 1,
  },
  { article: 2, alias: '新会人在北方', content: '家里有一罐外婆晒的，盖子上写着“二〇一六”。今天才舍得掰一小块煮水，满屋子都是她厨房的味道。', likes: 512, isVIP: 1, isShow: 1 },
  {
    article: 2,
    alias: '南方的梅雨',
    content: '表面长了点白的，擦掉还能用吗？',
    likes: 34,
    reply: '分不清是霜还是霉，就别用了。陈皮再好，也比不上身体要紧。',
  },
  { article: 3, alias: '规培第二年', content: '“屋里有烟，先开窗，别急着铺床。”抄在了跟诊本的第一页。', likes: 187, isVIP: 1 },
  { article: 4, alias: '老方子新读', content: '桂枝汤背了十年，今天才知道后面还有一碗粥。', likes: 264 },
  { article: 5, alias: '药柜第三排', content: '从四君子到香砂六君子，方子忽然像有了家谱。', likes: 95 },
  { article: 6, alias: '工位上的人', content: '边看边按，酸得我叫出了声，同事以为我崴了脚。', likes: 143 },
  { article: 7, alias: '刷牙冠军', content: '喝完咖啡去照镜子，差点以为自己得了大病。看到最后一段才放心。', likes: 301 },

  { alias: '小满煮茶', content: '讲给我妈听，她说：这不就是你姥姥以前念叨的吗？', likes: 89 },
  {
    alias: '老赵学针',
    content: '退休第二年，从认字开始。编辑同志，字能不能再大一点？',
    likes: 57,
    reply: '文章页右上角可以调字号，一共三档。慢慢来，祝您学得开心。',
  },
  { alias: '早起煮粥的小陈同学今天也在认真背汤头歌诀', content: '第三遍了。第一遍觉得都懂，第二遍发现都不懂，第三遍开始敢在本子上写“我猜”。', likes: 142, isSecretVIP: 1 },
  { alias: '林深见鹿', content: '学到了。', likes: 0 },
  {
    alias: '青囊未满',
    content: `我是县医院的护士，说说自己的感受。

以前总觉得中医说话绕，“气”啊“湿”啊，问不出一个准数。跟着学了三个月，才发现它问得很细：几点醒、醒来烦不烦、手心热不热、被子盖到哪里。这些问题，我们夜班交接时也该问，只是常常来不及。

现在我会多站一分钟。病人不一定记得我做了什么，但记得有人问过他冷不冷。`,
    likes: 468,
    reply: '把这段话念给了编辑部所有人听。谢谢您多站的那一分钟。',
    isVIP: 1,
    isShow: 1,
  },
  { alias: '山药炒木耳', content: '孩子睡了才有空学一会儿。谢谢你们讲得不吓人。', likes: 73 },
  { alias: '两站地铁', content: '求一本适合通勤时候读的书！', likes: 21, reply: '可以从《医学三字经》开始，三个字一句，两站地铁正好一章。' },
  { alias: '竹叶青青', content: '去年这时候连“表里”都分不清，今天给室友讲了二十分钟，她居然没有睡着。', likes: 118, isVIP: 1 },
  { alias: '查字典的人', content: '引的原文我去对了书，一字不差。给编辑点赞。', likes: 46 },
  { alias: '河边的柳树', content: '提个小建议：难句后面能不能附一句白话？查字典查到手酸。', likes: 64, reply: '记下了，以后在难句后面加注。' },
  { alias: '一味甘草', content: '每次想放弃的时候，就回来看看留言。原来大家都是这么磕磕绊绊学过来的。', likes: 97 },
  { alias: '周末去爬山', content: '上山认出了三种草，下山发现认错了两种。继续学。', likes: 155 },
]

type Shown = ReturnType<typeof postsFor<Remark>>[number]

function toComment({ id, alias, face, content, reply, likes, mark, isOwn, istop = 0, isVIP = 0, isSecretVIP = 0, isShow = 0 }: Shown, daysAgo: number) {
  return {
    commentId: id,
    alias,
    face,
    content,
    reply,
    publishTime: dayText(daysAgo),
    isFavour: mark,
    countFavour: likes,
    isOwnComment: isOwn ? 1 : 0,
    istop,
    isVIP,
    isSecretVIP,
    isShow,
  }
}

/** Newest first, and none older than its article. */
function commentsOn(type: unknown, conId: unknown, learner: Learner) {
  const about = Number(type) === 1 ? articles.find(({ id }) => id === Number(conId)) : undefined
  return postsFor(remarks, `comment-${type}-${conId}`, learner)
    .filter(({ article }) => !article || article === about?.id)
    .map((post, index, { length }) => toComment(post, Math.floor((about?.daysAgo ?? 40) * index / length)))
}

/** What a learner wrote under each course since the server started, in that order. */
const writtenOn = (courseId: string, learner: Learner): Remark[] => learner.courseComments?.[courseId] ?? []

/** Their identifiers begin with the learner, since a call to delete one names nobody. */
function courseComments(courseId: string, learner: Learner) {
  const written = postsFor(writtenOn(courseId, learner), `${learner.token}~written-${courseId}`, learner).reverse()
  const others = postsFor(remarks, `${learner.token}~comment-${courseId}`, learner).filter(({ article }) => !article)
  return [...written, ...others].map((post, index) => toComment(post, Math.max(0, index - written.length) * 2))
}

function writtenBeside(commentId: string) {
  const [, token, courseId] = commentId.match(/(.*)~written-(\d+)/) ?? []
  return courseId ? writtenOn(courseId, findLearner(token)) : remarks
}

export default {
  '/api/comment/getCommentsList': ({ type, conId, ...page }, learner) => paged(commentsOn(type, conId, learner), page),
  '/api/comment/getCourseCommentsList': ({ courseId, ...page }, learner) => paged(courseComments(courseId, learner), page),
  '/api/comment/addCourseComment': ({ courseId, content }, learner) => {
    if (!learner.token)
      throw new Refusal(527, '请先登录')
    learner.courseComments = { ...learner.courseComments, [courseId]: [...writtenOn(courseId, learner), { content, likes: 0 }] }
  },
  '/api/comment/getAllowComment': () => 1,
  '/api/comment/dealCommentFavour': ({ commentId, status }, learner) => ({ totalFavour: likePost(writtenBeside(commentId), commentId, status, learner) }),
  '/api/comment/deleteComment': ({ commentId }, learner) =>
    deletePost(writtenBeside(commentId), commentId, learner.token ? learner : findLearner(commentId.split('~')[0])),
} satisfies Endpoints
