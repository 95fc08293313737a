import type { Course } from './courses.ts'
import type { Endpoints, Learner } from './server.ts'
import { readIdentifier } from '../src/common/cipher.ts'
import { countText } from './articles.ts'
import { setMark } from './marks.ts'
import { saleOf } from './orders.ts'
import { paged, picture } from './server.ts'
import study, { courseOf, materialIdOf, materialsOf, toItem } from './study.ts'
import { teachers } from './teachers.ts'

/** Links carry a course's id enciphered or plain. */
const findCourse = ({ courseId }: { courseId: string }) => courseOf(readIdentifier(String(courseId)))

/** For whom the courses of each type are. */
const audiences: Record<number, string[]> = {
  1: ['读过白话本，想回到原文的人', '在校学生和规培医生，想把条文用到诊室里', '喜欢古书，愿意每天读一小段的人'],
  2: ['厨房里有药材，却说不清该放多少的人', '刚开始背药性，总把相近的几味弄混的人', '药房、药店里每天同药材打交道的人'],
  3: ['久坐之后肩颈发僵，想自己按一按的人', '背过穴名，手下却找不准的人', '想给家人做保健、又怕做错的人'],
  4: ['想看懂家人的病历，和医生说到一起的人', '跟过诊，想知道老师为什么这样问的人', '基层医生，想把常见病看得更细的人'],
}

const list = (items: string[]) => `<ul>${items.map(item => `<li>${item}</li>`).join('')}</ul>`

/** What the operator's editors would write about a course. */
function introduce({ title, subtitle, type, teacher, chapters }: Course) {
  const lessons = chapters.flatMap(chapter => chapter.lessons)
  const hasOnlySound = lessons.every(lesson => lesson.type === 'audio')
  return [
    `<p>${subtitle}。全课${lessons.length}讲，由${teacher}老师讲授，买下以后可以一直反复学。</p>
     <p><img src="${picture(lessons[0]!.title, 716, 340)}" alt="${title}"></p>`,
    `<h3>你会学到</h3>
     ${list(chapters.map(chapter => `<strong>${chapter.title}</strong><br>从“${chapter.lessons[0]!.title}”开始，共${chapter.lessons.length}讲`))}`,
    `<h3>适合谁</h3>${list(audiences[type]!)}`,
    `<h3>怎么学</h3>
     <p>${hasOnlySound ? '全部是音频，走路、做饭时都能听。' : '视频、音频和图文各有分工：要看清手法和舌象的用视频，适合反复听的用音频。'}学到哪里，下次就从哪里接着来。</p>
     <p><small>课程内容供学习参考，不能代替诊断和治疗。身体不适，请先去看医生。</small></p>`,
  ].map(content => ({ content }))
}

const likeOf = ({ marks }: Learner, { id }: Course) => marks?.[`sale-${id}`] === 0 ? 1 : 0
const likesOf = (learner: Learner, course: Course) => Math.round(course.learners / 37) + likeOf(learner, course)

function courseInfo(params: any, learner: Learner) {
  const course = findCourse(params)
  const { id, title, price, originalPrice } = course
  return {
    courseId: id,
    title,
    infoImg: picture(title, 780, 562),
    audioImg: picture(title, 240, 180),
    priceS: String(price),
    originPriceS: String(originalPrice),
    realCoursePayPrice: price,
    isFavor: likeOf(learner, course),
    totalFavorNum: likesOf(learner, course),
    teacherList: teachers.filter(({ name }) => name === course.teacher).map(({ photo, ...teacher }) => ({ ...teacher, headPortrait: photo })),
    courseInfoList: introduce(course),
    ...saleOf(course, learner),
  }
}

function contents(params: any, learner: Learner) {
  const course = findCourse(params)
  const isYearCardCourse = saleOf(course, learner).yearCardCourseId ? 1 : 0
  const { list } = study['/api/course/getCourseContents4App']({ courseId: course.id }, learner)
  return { list: list.map(({ materialId, courseId, title, conType }) => ({ materialId, courseId, title, conType, isYearCardCourse })) }
}

/** The free lessons that can be heard or watched, in the course's order. */
function trials(course: Course, learner: Learner) {
  return materialsOf(course).flatMap(({ items }, index) => items.filter(({ isFree, type }) => isFree && type !== 'article').map((item) => {
    const { id, title, anchor, logo, aliUrl, duration, durationS } = { durationS: undefined, aliUrl: '', ...toItem(item, course, learner) }
    return { id: id + 500_000, conId: id, audioid: id, conType: item.type === 'audio' ? 5 : 3, materialId: materialIdOf(course, index), title, anchor, logo, url: aliUrl, durationTime: durationS ?? duration }
  }))
}

/** Camps in which some courses are studied together. */
const camps = [
  { courses: [1], theme: '二十一天，把太阳病读完', days: 21, time: '1月8日—1月28日', status: 1, text: '可报名', people: 1286 },
  { courses: [1, 12], theme: '每天一条原文：跟读打卡', days: 14, time: '12月20日—1月2日', status: 2, text: '学习中', people: 932 },
  { courses: [1], theme: '桂枝汤类方共读，从一张方读出十九张', days: 7, time: '11月3日—11月9日', status: 4, text: '已结束', people: 2110 },
  { courses: [2, 13], theme: '一周认识厨房里的七味药', days: 7, time: '1月5日—1月11日', status: 1, text: '可报名', people: 3475 },
  { courses: [3, 14], theme: '十四天，在自己身上找准二十个穴', days: 14, time: '1月12日—1月25日', status: 3, text: '待开营', people: 864 },
].map(({ theme, time, status, text, people, ...camp }, index) => ({
  ...camp,
  id: index + 1,
  type: 1,
  listCover: picture(theme, 672, 244),
  activityTheme: theme,
  activityTime: time,
  userStatus: status,
  userStatusDesc: text,
  enterNum: countText(people),
}))

export default {
  '/api/lectures/courseInfoPayBeforeV4': courseInfo,
  '/api/lectures/yearCardCourseInfoPayBefore': courseInfo,
  '/api/course/getCourseContentsByCourseId4AppV2': contents,
  '/api/course/getYearCardCourseContents': contents,
  '/api/course/getUserCourseInfo4AppV2': study['/api/course/getUserCourseInfo4AppV3'],
  '/api/lectures/freeMaterialsV2': (params, learner) => paged(trials(findCourse(params), learner), params),
  '/api/trainingCamp/getTCWeekList': params => paged(camps.filter(({ courses }) => courses.includes(findCourse(params).id)).map(({ courses, ...camp }) => camp), params),

  // the app sends how it was before the tap
  '/api/lectures/likeCourse': (params, learner) => {
    const course = findCourse(params)
    setMark(learner, `sale-${course.id}`, params.status ? 1 : 0)
    return { favor: likeOf(learner, course), courseTotalLike: likesOf(learner, course) }
  },
} satisfies Endpoints
