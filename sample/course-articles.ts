import type { Endpoints } from './server.ts'
import { articles, dayText } from './articles.ts'
import { courses } from './courses.ts'
import { markOf, setMark } from './marks.ts'
import { picture, Refusal } from './server.ts'

/** What the editors add to an article: an introduction, a picture and its name, a piece of music to read by. */
const extras: Record<string, { digest: string, plant?: string, music?: string }> = {
  '凭记忆画一张六经地图': { digest: '准备一张白纸、一支笔，二十分钟。画得不像也没有关系。', plant: '青穹', music: 'far-hills' },
  '怎样拍一张能用的舌象': { digest: '光线、姿势、时间，三件小事做对了，照片才看得懂。读完就去窗边拍第一张。', plant: '窗边的薄荷' },
  '三种最容易看错的情形': { digest: '先学会不被骗，再学会判断。', plant: '杨梅' },
  '划掉的“阴虚”：一位总是口干的会计': { digest: '口干就是阴虚吗？读到“先停在这里想一想”，把你的答案写在纸上，再往下翻。', plant: '麦冬' },
  '同一个头痛，换了三个位置': { digest: '一颗画在病历上的小脑袋，三个叉，三条经。', plant: '葛' },
  '怕冷的夏天：里面真的是寒吗': { digest: '真寒和假寒，有时只隔着一层皮肤。这一则讲的是：摸完手，为什么还要摸肚子。', plant: '栀子' },
  '三诊不效之后，老师写下的检讨': { digest: '一位老中医写给自己的话。它不讲方药，讲的是怎样听一个人把一天说完。', plant: '合欢', music: 'listening-to-rain' },
  '桂枝汤后面，还跟着一碗热粥': { digest: '五味药人人会背，方后那段话却常被翻过去。配合第三、第四讲阅读。', plant: '肉桂', music: 'morning-mist' },
  '“但见一证便是”：小柴胡汤给初学者的一道难题': { digest: '学完第九讲再来读。请先写下你认为的“一证”，看看会不会改主意。', plant: '柴胡' },
  '望闻问切，为什么“问”最费时间': { digest: '下次去看病，可以带上文末那张纸条。' },
}

function toReading(id: number, courseId: number, { title, author, content, daysAgo }: { title: string, author: string, content: string, daysAgo: number }) {
  return { id, courseId, title, author, content, daysAgo, photo: picture(title, 216, 152), ...extras[title] }
}

/** Lessons to read. Their identifiers are the course's followed by their place in it. */
const lessons = courses.flatMap(({ id, teacher: author, chapters }) => chapters.flatMap(chapter => chapter.lessons).flatMap(({ type, title, content }, index) =>
  type === 'article' && content ? toReading(id * 1000 + index + 1, id, { title, author, content, daysAgo: 30 + index * 7 }) : []))

/** A lesson that gathers articles: further reading for the first course. */
export const readingAlbum = {
  courseId: 1,
  title: '课外读物：方子后面的小字',
  articles: articles.filter(({ author, id }) => author === '周文海' || id === 17).map((article, index) => toReading(1901 + index, 1, article)),
}

export const courseArticles = [...lessons, ...readingAlbum.articles]

function contentOf({ content, plant }: typeof courseArticles[number]) {
  const figure = plant && `<figure><img src="${picture(plant, 716, 420)}" width="716" height="420" alt=""><figcaption>${plant}</figcaption></figure>`
  return figure ? content.replace('</p>', `</p>${figure}`) : content
}

const toRow = ({ id, title, daysAgo, photo }: typeof courseArticles[number]) => ({ articleid: id, title, publishTimeS: dayText(daysAgo), photo })

export function albumInfo() {
  return { allowcomments: 1, conType: 8, titlePhoto: picture(readingAlbum.title, 750, 308), courseArticles: readingAlbum.articles.map(toRow) }
}

export default {
  '/api/lectures/getCourseArticleInfo': ({ conId }, learner) => {
    const article = courseArticles.find(({ id }) => id === Number(conId))
    if (!article)
      throw new Refusal(1001, '这篇文章已经不在了')
    const { id, title, author, daysAgo, digest, photo, music } = article
    return {
      title,
      authornames: author,
      publishTimeS: dayText(daysAgo),
      digest: digest && `<p>${digest}</p>`,
      content: contentOf(article),
      audioUrl: music && `/sample/media/${music}.mp3`,
      photo,
      editornames: '李佳宁',
      copyright: '青穹中医编辑部',
      copyrightNotice: '课程文字供学习参考，不能代替医生的诊断。',
      collectStatus: markOf(learner, `course-${id}`),
      cateDataId: 3,
      albumid: readingAlbum.articles.includes(article) ? 1900 : 0,
    }
  },
  '/api/lectures/courseCollectV2': ({ conId, status }, learner) => setMark(learner, `course-${conId}`, status),
  '/api/lectures/getUserCourseInfo': albumInfo,
  '/api/lectures/albumContentViewAdd': () => null,
} satisfies Endpoints
