import type { Course } from './courses.ts'
import type { Endpoints, Learner } from './server.ts'
import { dueCampOf } from './camps/home.ts'
import { courses } from './courses.ts'
import { hasCourse, pathsOf } from './learning-paths.ts'
import { picture } from './server.ts'
import { materialsOf, studyBy } from './study.ts'

/** What learners are compared in, with the minutes of an average week. */
const keywords = [
  { dictValue: '经典', average: 52, isAbout: ({ type }: Course) => type === 1 },
  { dictValue: '本草', average: 74, isAbout: ({ type }: Course) => type === 2 },
  { dictValue: '针灸', average: 38, isAbout: ({ type }: Course) => type === 3 },
  { dictValue: '妇儿', average: 45, isAbout: ({ tag }: Course) => ['妇科', '儿科'].includes(tag) },
  { dictValue: '诊治', average: 61, isAbout: ({ type, tag }: Course) => type === 4 && !['妇科', '儿科'].includes(tag) },
]

/** The recordings here are short. Each stands for a lesson of this many minutes. */
const lessonLength = 20

/** How many lessons of a course the learner has studied, in parts of a lesson, too. */
function studiedOf(course: Course, learner: Learner) {
  const { items } = studyBy(learner)
  return materialsOf(course).flatMap(material => material.items).reduce((sum, { id }) => sum + (items[id]?.percent ?? 0) / 100, 0)
}

/** In percent. */
export function progressOf(course: Course, learner: Learner) {
  const count = materialsOf(course).flatMap(({ items }) => items).length
  return Math.floor(studiedOf(course, learner) / count * 100)
}

function toCourse(course: Course, learner: Learner) {
  const { lessons } = studyBy(learner)
  return {
    courseId: course.id,
    title: course.title,
    audioImg: picture(course.title, 458, 232),
    playProcess: progressOf(course, learner),
    courseStatus: 0,
    isFinished: course.isGrowing ? 0 : 1,
    isStudy: lessons[course.id] ? 1 : 0,
  }
}

export default {
  '/api/learningCenter/getLearningCenter': (_, learner) => {
    const own = courses.filter(({ id }) => hasCourse(learner, id))
    const minutes = keywords.map(({ isAbout }) => Math.round(own.filter(isAbout).reduce((sum, course) => sum + studiedOf(course, learner), 0) * lessonLength))
    const dueCamp = dueCampOf(learner)
    const total = minutes.reduce((sum, part) => sum + part, 0)
    return {
      studyDay: studyBy(learner).days.size,
      studyDuration: `${total}分钟`,
      percentage: `${Math.round(total / (total + 150) * 100)}%`,
      listCourse: own.map(course => toCourse(course, learner)),
      listLearning: pathsOf(learner),
      trainingCampNotice: dueCamp ? '有任务' : '',
      trainingCampId: dueCamp?.id,
      listCourseKeyword: keywords.map(({ dictValue }) => ({ dictValue, maxValue: 120 })),
      listMyDuration: minutes,
      listAverageDuration: keywords.map(({ average }) => average),
    }
  },
} satisfies Endpoints
