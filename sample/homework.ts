import type { Post } from './posts.ts'
import type { Endpoints, Learner } from './server.ts'
import { dayText } from './articles.ts'
import { finishTask } from './coin-tasks.ts'
import { deletePost, likePost, postsFor } from './posts.ts'
import { paged, Refusal } from './server.ts'

/** What was handed in for the homework of each course, newest first. */
const answers: Record<string, Post[]> = {
  // 写出你理解的“调和营卫”
  1: [
    { alias: '米缸与门', content: '营像屋里的米缸，卫像站在门口的人。米缸没有空，门却关不严，暖气一直往外跑。桂枝去叫醒看门的，芍药把屋里收一收，门就又能开能关了。', likes: 286, isVIP: 1 },
    { alias: '合唱团的阿澄', content: '像二声部。谁都没有唱错，只是没踩在一个拍子上。调和不是让谁闭嘴，是重新起个头。', likes: 194, isSecretVIP: 1, isShow: 1 },
    {
      alias: '青囊未满',
      content: `分三层说。

一、营行脉中，卫行脉外。一个滋养，一个看守，本来就要搭伴走。
二、太阳中风的人自己会出汗，汗出了病却不走，因为卫气浮在外面，营阴跟着往外漏。
三、桂枝辛温，扶卫气；芍药酸收，敛营阴；姜枣草守着中焦，让两边都有东西可用。方后那碗热粥也是药。

还没想明白的地方：麻黄汤证是卫闭营郁，也说“营卫不和”，为什么就不叫“调和营卫”？请老师讲讲。`,
      likes: 158,
    },
    { alias: '老赵学针', content: '不是补，也不是泻，是劝和。', likes: 231 },
    { alias: '豆浆要热的', content: '冬天骑车上班，到了公司一身汗，风一吹就打喷嚏。以前只知道是“着凉”，现在想，是门开着的时候风进来了。', likes: 67 },
    { alias: '早起煮粥的小陈同学今天也在认真背汤头歌诀', content: '桂枝和芍药一样重，可能就是“不偏心”的意思。', likes: 122 },
    { alias: '规培第二年', content: '跟诊时老师只问了一句：“出汗以后，人是舒服了，还是更怕风？”我今天才听懂他在问什么。', likes: 143 },
    { alias: '一味甘草', content: '不太同意楼上把营卫说成两个人吵架。我觉得像水和火，在一口锅里才有粥。', likes: 38 },
    { alias: '查字典的人', content: '查了“和”字，原本写作“龢”，左边是一件能吹的乐器。调和营卫，大约就是调音。', likes: 176 },
    { alias: '竹叶青青', content: '我讲给室友听：一个管钱，一个管门，最近两个人不说话了。她说懂了。', likes: 205 },
    { alias: '山药炒木耳', content: '孩子睡着后头上总有细汗，以前急着捂。学完这课先摸后背，再看看被子是不是厚了，还不放心就带去让医生看。', likes: 49 },
    { alias: '林深见鹿', content: '各归其位。', likes: 12 },
  ],
  // 挑一味你家里就有的药食，写下它的性味、归经和一个不适合它的人
  2: [
    { alias: '新会人在北方', content: '陈皮。苦、辛，温，归肺、脾经。不适合我先生：他干咳没有痰，舌头红红的，还天天偷喝我的陈皮水。', likes: 134 },
    { alias: '花椒不麻', content: '山楂。酸、甘，微温，归脾、胃、肝经。胃酸多的爸爸别再空腹吃了。', likes: 58 },
    { alias: '小满煮茶', content: '绿豆。甘，寒，归心、胃经。姥姥一喝就拉肚子，她说是年纪大了，我说是脾胃怕冷，我们都没说错。', likes: 87 },
  ],
  // 任选两张方，比较它们只差的那一两味药
  8: [
    { alias: '药柜第三排', content: '四君子汤与异功散，只差一味陈皮。前者埋头补，后者边补边把路让开。吃了补药就胀的人，差的就是这一让。', likes: 92 },
    { alias: '低头族第七年', content: '桂枝汤和桂枝加葛根汤：多一味葛根，多照顾一条发僵的脖子。', likes: 4 },
    { alias: '老方子新读', content: '麻黄汤去桂枝，加石膏，成了麻杏甘石汤。一味药换掉，寒热就掉了头，读到这里后背一凉。', likes: 118 },
  ],
  // 连续七天记录晨起脉象，只写位置和快慢
  10: [
    { alias: '两站地铁', content: '一沉慢，二沉慢，三沉慢，四浮快（前一晚吃了火锅），五沉快，六沉慢，七沉慢。结论：火锅有脉象。', likes: 267 },
    { alias: '周末去爬山', content: '前三天根本找不到，第四天才发现手指放得太靠外了。后四天：沉，慢。重来一周。', likes: 83 },
  ],
  // 写一段你自己的就诊经历，标出最关键的那句追问
  11: [
    { alias: '芡实糕', content: '胃疼了半年，检查都正常。老大夫问：“疼的时候，是想让人揉，还是碰都不让碰？”我愣住了，原来自己一直在揉。', likes: 174 },
    { alias: '年假还剩三天', content: '头疼去看病，医生问：“哪一天不疼？”我想了很久，说：“休假那天。”', likes: 6 },
    { alias: '南方的梅雨', content: '“你说的累，是爬楼累，还是不想爬？”——就是这一句。', likes: 209 },
  ],
}

/** What a learner has handed in since the server started, in that order. */
const writtenFor = (courseId: string, learner: Learner): Post[] => learner.homework?.[courseId] ?? []

/** All lessons of a course share its homework. */
function answersFor(courseId: string, learner: Learner) {
  const written = postsFor(writtenFor(courseId, learner), `written-${courseId}`, learner).reverse()
  return [...written, ...postsFor(answers[courseId] ?? [], `homework-${courseId}`, learner)].map(({ id, alias, face, content, likes, mark, isOwn, isSecretVIP = 0, isVIP = 0, isShow = 0 }, index) => ({
    id,
    alias,
    face,
    content,
    displayTime: dayText(Math.max(0, index - written.length) * 2),
    isFavor: mark,
    totalFavorNum: likes,
    isUserDel: isOwn ? 0 : 1,
    isVuRiviVip: isSecretVIP,
    isRedadeVip: isVIP,
    isShow,
  }))
}

function answersBeside(id: string, learner: Learner) {
  const [place, courseId = ''] = id.split('-')
  return place === 'written' ? writtenFor(courseId, learner) : answers[courseId] ?? []
}

export default {
  '/api/lectures/myHomeworkList': ({ courseId }, learner) => ({ records: answersFor(courseId, learner).filter(({ isUserDel }) => !isUserDel) }),
  '/api/lectures/checkWriteHomework': ({ courseId }, learner) => answersFor(courseId, learner).some(({ isUserDel }) => !isUserDel),
  '/api/lectures/createHomework': ({ courseId, content }, learner) => {
    if (!learner.token)
      throw new Refusal(527, '请先登录')
    const written = [...writtenFor(courseId, learner), { content, likes: 0 }]
    learner.homework = { ...learner.homework, [courseId]: written }
    finishTask(learner, 'write_homework')
    return { id: `written-${courseId}-${written.length - 1}`, toast: '作业交好了' }
  },
  '/api/lectures/homeworkList': ({ courseId, ...page }, learner) => paged(answersFor(courseId, learner), page),
  '/api/lectures/likeHomework': ({ homeworkId, status }, learner) => ({
    homeworkTotalLike: likePost(answersBeside(homeworkId, learner), homeworkId, status, learner),
    isFavor: status,
  }),
  '/api/lectures/removeHomework': ({ homeworkId }, learner) => deletePost(answersBeside(homeworkId, learner), homeworkId, learner),
} satisfies Endpoints
