import type { Course } from './courses.ts'
import type { Endpoints, Learner } from './server.ts'
import { admit, isAdmittedTo } from './admission.ts'
import { readingAlbum, readingOf } from './course-articles.ts'
import { picture } from './server.ts'
import { askAndAnswer, catesOf, contentsOf, courseOf, findMaterial, lessonsOf, materialIdOf, materialsOf, toItem } from './study.ts'

function toAudioList(course: Course, learner: Learner) {
  return materialsOf(course).flatMap(({ type, items }, index) => type !== 'audio' || !isAdmittedTo(items, course, learner)
    ? []
    : items.map((item) => {
        const { id, ...rest } = toItem(item, course, learner)
        const materialId = materialIdOf(course, index)
        return { ...rest, audioid: id, materialId, albumid: items.length > 1 ? materialId : 0, isHidden: 1 }
      }))
}

/** The course, for those who may study it. */
export function enter(courseId: number | string, learner: Learner) {
  const course = courseOf(courseId)
  admit(course, learner)
  return course
}

/** The lesson, for those who may study it. */
export function enterLesson(materialId: number | string, learner: Learner) {
  const found = findMaterial(materialId)
  admit(found.course, learner, found.material.items)
  return found
}

/** A recording or an article, for those who may study it. */
function enterItem(conId: number, learner: Learner) {
  const course = courseOf(Math.floor(conId / 1000))
  const item = materialsOf(course).flatMap(({ items }) => items).find(({ id }) => id === conId)
  admit(course, learner, item && [item])
  return item
}

export default {
  '/api/lectures/courseMaterialCateList': ({ courseId }, learner) => catesOf(enter(courseId, learner)).map((name, index) => ({ cateid: index + 1, name })),
  '/api/course/getCourseContents4App': ({ courseId }, learner) => {
    const course = enter(courseId, learner)
    return { courseName: course.title, coursePhoto: picture(course.title, 750, 516), list: lessonsOf(course, learner) }
  },
  '/api/course/getUserCourseInfo4AppV3': ({ materialId }, learner) => {
    const { course, material } = enterLesson(materialId, learner)
    return contentsOf(material, course, learner)
  },
  '/api/lectures/getAllAudioList4AppV2': ({ courseId }, learner) => ({ courseAudioList: toAudioList(enter(courseId, learner), learner) }),

  '/api/course/getCourseWareById4App': ({ conId }, learner) => ({ content: enterItem(Number(conId), learner)?.content }),
  '/api/lectures/getCourseArticleInfo': ({ conId }, learner) => {
    // further reading is open to whoever tries the course
    if (!readingAlbum.articles.some(({ id }) => id === Number(conId)))
      enterItem(Number(conId), learner)
    return readingOf(Number(conId), learner)
  },
  '/api/lectures/getAskAndAnswer4App': ({ materialId }, learner) => askAndAnswer(enterLesson(materialId, learner).material),
} satisfies Endpoints
