import type { Endpoints } from './server.ts'
import { countText } from './articles.ts'
import { courses } from './courses.ts'
import { inApp } from './home.ts'
import { paged, picture } from './server.ts'

const tags = [...new Map(courses.map(({ tag, type }) => [tag, { tagId: 0, tagName: tag, type }])).values()].map((tag, index) => ({ ...tag, tagId: index + 1 }))

/** Without a type, everything. */
const ofType = <Item extends { type: number }>(items: Item[], type?: string) => type ? items.filter(item => item.type === Number(type)) : items

function toCard({ id, title, subtitle, tag, photo, learners, memberPrice, chapters }: typeof courses[number]) {
  const lessons = chapters.flatMap(chapter => chapter.lessons)
  return {
    courseId: id,
    title,
    audioImg: photo,
    photo: picture(title, 686, 326),
    descr: subtitle,
    labels: [tag, lessons.length > 6 ? '系统课' : '短课', ...lessons.every(({ type }) => type === 'audio') ? ['可以只听'] : []].join(),
    isFinished: id % 9 > 0,
    isHot: learners > 20_000 ? 1 : 0,
    vipTypeDesc: memberPrice ? `会员价 ${memberPrice} 元` : '会员免费',
    countPeople: countText(learners),
    isFreeCount: lessons.filter(({ isFree }) => isFree).length,
  }
}

function listCourses({ type, tagId, sortType, ...page }: any) {
  const found = ofType(courses, type).filter(({ tag }) => !tagId || tags[tagId - 1]?.tagName === tag)
  if (sortType === 2)
    found.sort((a, b) => b.learners - a.learners)
  const { records, ...rest } = paged(found, page)
  return { ...rest, records: records.map(toCard) }
}

const toCover = ({ id, title, photo }: typeof courses[number]) => ({ courseId: id, courseName: title, coverImg: photo })

function toPicks(ids: number[], location: number) {
  return ids.map((id, index) => ({
    ...toCover(courses.find(course => course.id === id)!),
    courseRecommendLocationId: location * 10 + index,
  }))
}

const learningPaths = [
  { id: 1, title: '零基础入门：从阴阳到一张方', courseCount: 5, viewCount: 18_420 },
  { id: 2, title: '跟着季节学本草', courseCount: 4, viewCount: 9_260 },
  { id: 3, title: '四大经典通读', courseCount: 6, viewCount: 7_130 },
  { id: 4, title: '家庭小药箱', courseCount: 3, viewCount: null },
].map(path => ({ ...path, coverImg: picture(path.title, 574, 236) }))

const banners = [
  { id: 11, plant: '柴胡', title: '新学期书单', below: '先选一门，今天就开始', pageId: 12 },
  { id: 12, plant: '艾叶', title: '在家艾灸之前', below: '四节课，把安全先学会', pageId: 9 },
].map(({ id, plant, title, below, pageId }) => ({ id, title, img: picture(plant, 716, 250, `${title}\n\n${below}`), ...inApp(1, pageId) }))

export default {
  '/api/lectures/bannerList4Selection': () => ({ banners }),
  '/api/lectures/courseLearning': params => paged(learningPaths, params),
  '/api/lectures/courseNewest': ({ type }) => ofType(courses, type).slice(-6).reverse().map(toCover),
  '/api/lectures/courseRecommend': () => ({
    hotCourseList: toPicks([13, 1, 2], 2),
    experienceCourseList: toPicks([4, 9, 6], 3),
    memberCourseList: toPicks([8, 12, 10], 4),
  }),
  '/api/courseRecommendLocation/addViewCount': () => true,
  '/api/lectures/courseTagList': ({ type }) => ofType(tags, type).map(({ tagId, tagName }) => ({ tagId, tagName })),
  '/api/course/v3/courseListByType': listCourses,
  '/api/lectures/courseListV3': listCourses,
} satisfies Endpoints
