import type { Endpoints } from './server.ts'
import { articles, countText, dayText } from './articles.ts'
import { toCard } from './course-centre.ts'
import { courses } from './courses.ts'
import { paged, picture, Refusal } from './server.ts'
import { teachers } from './teachers.ts'

const findTeacher = (id: unknown) => teachers.find(teacher => teacher.id === Number(id))

/** The course with which to begin. Not every teacher has one. */
const trialCourses: Record<number, number> = { 1: 1, 2: 28, 3: 9, 5: 4, 6: 36, 7: 6 }

/** Questions that teachers have answered for the members' library. */
export const secrets = [
  {
    id: 1,
    teacher: '周文海',
    title: '同样是用方，为什么有的条文说“主之”，有的说“宜”',
    content: '<p>后来读《伤寒论》的人归纳过：“主之”，是方和证对得上；“宜”，是大体合适，还要看人斟酌；“与”，是先给一剂，看看反应。</p><p>这是读书人的总结，原书没有自己解释。遇到说不通的地方，先记下来，不必硬套。</p>',
    countView: 1860,
  },
  {
    id: 2,
    teacher: '周文海',
    title: '方后那几行小字，可以不背吗',
    content: '<p>我宁可你少背两首方，也把煎服法读完。先煎什么、去不去滓、喝完要不要盖被子，都在小字里。</p><p>读懂是为了明白前人怎么想。真要吃药，请让面诊过你的医生开方。</p>',
    countView: 2394,
  },
  {
    id: 3,
    teacher: '林素芬',
    coverPhoto: picture('川贝母', 122, 122),
    title: '川贝和浙贝，差一个字能不能换',
    content: '<p>不能自己换。川贝母和浙贝母是《中国药典》里分开收载的两味药，性味和用处都不一样，价钱也差得远。</p><p>两味都不能和川乌、草乌、附子同用。处方上写的是哪一味，抓的就该是哪一味；看不清，回去问开方的医生。</p>',
    countView: 3127,
  },
]

/** An answer as lists show it. */
export function toSecret({ id, teacher, title, coverPhoto, content, countView }: typeof secrets[number]) {
  const { name, position, photo } = teachers.find(({ name }) => name === teacher)!
  return { secretId: id, title, coverPhoto, content, countView, teacherName: name, position, headPortrait: photo }
}

export default {
  '/api/teacher/getTeacherPage': page => paged(teachers.map(({ id, name, position }) => ({
    id,
    backgroundImage: picture(name, 750, 922, `${name}\n\n${position}`),
    courseId: trialCourses[id] ?? 0,
  })), page),
  '/api/teacher/getTeacherDetail': ({ id }) => {
    const teacher = findTeacher(id)
    if (!teacher)
      throw new Refusal(500, '没有找到这位老师')
    const { photo: headPortrait, ...about } = teacher
    return {
      ...about,
      headPortrait,
      teacherCourseList: courses.filter(course => course.teacher === teacher.name).map((course) => {
        const { countPeople: curpeople, vipTypeDesc: vipType, isFreeCount: isFree, ...card } = toCard(course)
        return { ...card, curpeople, vipType, isFree }
      }),
    }
  },
  '/api/teacher/getTeacherDetailList': ({ ids }) => String(ids).split(',').flatMap((id) => {
    const { photo: headPortrait, name, position, motto, content } = findTeacher(id) ?? {}
    return name ? { headPortrait, name, position, motto, content } : []
  }),
  '/api/secret/getTeacherSecretPage': ({ teacherId, ...page }) => {
    const { name } = findTeacher(teacherId) ?? {}
    return paged(secrets.filter(({ teacher }) => teacher === name).map(toSecret), page)
  },
  '/api/teacher/getTeacherArticlePage': ({ id: teacherId, ...page }) => paged(articles.filter(({ author }) => author === findTeacher(teacherId)?.name).map(({ id, title, photo, countView, daysAgo }) => ({
    articleId: id,
    title,
    photo,
    countView: countText(countView),
    formatPublishTime: dayText(daysAgo),
  })), page),
} satisfies Endpoints
