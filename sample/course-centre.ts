/*
 * Fills the course centre: banners, recommended courses, tags and the course lists with their
 * cards. It all derives from `courses` or from fixed tables that refer to courses by id, and
 * `ofType` narrows it to one type where the call names one.
 */
import type { Endpoints } from './server.ts'
import { countText } from './articles.ts'
import { courses } from './courses.ts'
import { inApp } from './home.ts'
import { paged, picture } from './server.ts'

/**
 * The map keeps one entry for each tag, at the place of its first course but with the type of its
 * last. The numbers are given afterwards, from 1, so `listCourses` can find a tag at `tagId - 1`.
 * A new tag in the middle of the courses renumbers those behind it.
 */
const tags = [...new Map(courses.map(({ tag, type }) => [tag, { tagId: 0, tagName: tag, type }])).values()].map((tag, index) => ({ ...tag, tagId: index + 1 }))

/** Without a type, everything. */
export const ofType = <Item extends { type: number }>(items: Item[], type?: string | null) => type ? items.filter(item => item.type === Number(type)) : items

export function toCard({ id, title, subtitle, tag, photo, learners, price, memberPrice, isGrowing, chapters }: typeof courses[number]) {
  const lessons = chapters.flatMap(chapter => chapter.lessons)
  // The member's price is tested first: course 1 shows 159 yuan, course 6 costs 49 but is free to
  // members, and course 9 is free to everyone because both prices are 0.
  return {
    courseId: id,
    title,
    audioImg: photo,
    photo: picture(title, 686, 326),
    descr: subtitle,
    labels: [tag, lessons.length > 6 ? '系统课' : '短课', ...lessons.every(({ type }) => type === 'audio') ? ['可以只听'] : []].join(),
    isFinished: !isGrowing,
    isHot: learners > 25_000 ? 1 : 0,
    vipTypeDesc: memberPrice ? `会员价 ${memberPrice} 元` : price ? '会员免费' : '免费',
    countPeople: countText(learners),
    // a sales page lets films and audio be tried, not articles
    isFreeCount: lessons.filter(({ isFree, type }) => isFree && type !== 'article').length,
  }
}

function listCourses({ type, tagId, sortType, ...page }: any) {
  // `filter` makes a new array even when nothing is left out. The sort below works in place and
  // would otherwise reorder the shared `courses`. An unknown `tagId` finds no course.
  const found = ofType(courses, type).filter(({ tag }) => !tagId || tags[tagId - 1]?.tagName === tag)
  if (sortType === 2)
    found.sort((a, b) => b.learners - a.learners)
  const { records, ...rest } = paged(found, page)
  return { ...rest, records: records.map(toCard) }
}

const toCover = ({ id, title, photo }: typeof courses[number]) => ({ courseId: id, courseName: title, coverImg: photo })

/** The picks for each type: what many learn, what can be tried, what the year card opens. */
const picks: Record<string, [hot: number[], experience: number[], member: number[]]> = {
  all: [[9, 1, 2], [7, 5, 8], [13, 30, 6]],
  1: [[1, 24], [10, 12], [6, 22]],
  2: [[2, 28], [8, 26], [13, 25]],
  3: [[3], [31], [30]],
  4: [[7], [34], [35]],
}

function toPicks(ids: number[], location: number) {
  // Each id must belong to a course, since a missing one would make `toCover` throw. Location 2
  // numbers its picks 20, 21, 22, so a list of more than ten would run into the next location.
  return ids.map((id, index) => ({
    ...toCover(courses.find(course => course.id === id)!),
    courseRecommendLocationId: location * 10 + index,
  }))
}

const banners = [
  { type: 1, subject: '四气', title: '春三月，此谓发陈', below: '八段录音，从立春听到大寒', pageId: 6 },
  { type: 2, subject: '西药', title: '吃着西药，还能喝中药吗', below: '四篇短文，免费', pageId: 28 },
  { type: 3, subject: '艾灸', title: '在家艾灸之前', below: '四节课，把安全先学会', pageId: 9 },
  { type: 4, subject: '孩子发烧', title: '孩子发烧的第一夜', below: '三篇短文，半夜用得上', pageId: 36 },
].map(({ type, subject, title, below, pageId }) => ({ id: 10 + type, type, title, img: picture(subject, 716, 250, `${title}\n\n${below}`), ...inApp(1, pageId) }))

export default {
  '/api/lectures/bannerList4Selection': (_, __, ___, page) => ({ banners: ofType(banners, page?.get('courseType')) }),
  '/api/lectures/courseNewest': ({ type }) => ofType(courses, type).slice(-6).reverse().map(toCover),
  '/api/lectures/courseRecommend': (_, __, ___, page) => {
    // A missing type and an unknown one both fall back to the picks for all types.
    const [hot, experience, member] = picks[page?.get('courseType') ?? 'all'] ?? picks.all!
    return { hotCourseList: toPicks(hot, 2), experienceCourseList: toPicks(experience, 3), memberCourseList: toPicks(member, 4) }
  },
  '/api/courseRecommendLocation/addViewCount': () => true,
  '/api/lectures/courseTagList': ({ type }) => ofType(tags, type).map(({ tagId, tagName }) => ({ tagId, tagName })),
  '/api/course/v3/courseListByType': listCourses,
  '/api/lectures/courseListV3': listCourses,
} satisfies Endpoints
