import type { Endpoints } from './server.ts'
import { articles, countText, dayText } from './articles.ts'
import { toCard } from './course-centre.ts'
import { courses } from './courses.ts'
import { paged, picture, Refusal } from './server.ts'
import { teachers } from './teachers.ts'

const findTeacher = (id: unknown) => teachers.find(teacher => teacher.id === Number(id))

/** The course with which to begin. Not every teacher has one. */
const trialCourses: Record<number, number> = { 1: 1, 2: 28, 3: 9, 5: 4, 6: 36, 7: 6 }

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
  '/api/teacher/getTeacherArticlePage': ({ id: teacherId, ...page }) => paged(articles.filter(({ author }) => author === findTeacher(teacherId)?.name).map(({ id, title, photo, countView, daysAgo }) => ({
    articleId: id,
    title,
    photo,
    countView: countText(countView),
    formatPublishTime: dayText(daysAgo),
  })), page),
} satisfies Endpoints
