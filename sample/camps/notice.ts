/*
 * Builds one article whose body is a list of links into the pages of a private school class. Each
 * row of the table becomes a list item when the module loads, so the finished HTML stays the same
 * afterwards.
 */
import type { Article } from '../articles.ts'
import { referralCode } from '../school-places.ts'
import { picture } from '../server.ts'

/**
 * Shared by the homework links so that they agree on camp and week. The task id 210241 is spelled
 * out in the rows and begins with the same digits: camp 21, week 2, day 4, task 1. Another week
 * means changing both, and also the id ending in -own, which homeworkList compares with week, task
 * and that ending.
 */
const period = { trainingCampId: 21, trainingCampContentId: 2102 }

/** What the class of the private school finds in one place. Only this notice leads to these pages. */
const pages: [path: string, query: Record<string, number | string>, name: string, about: string][] = [
  ['private-school/curriulum-detail-video', { courseId: 1 }, '到教室去听课', '十二讲都在里面，从上次停下的地方接着听。'],
  ['training-camp/week-task', { trainingCampId: 21, trainingCampContentId: 2102, isArrive: 2 }, '本周的任务', '从这里去听课，听到最后一秒才算完成，才有积分。'],
  ['private-school/play', { courseId: 1, materialId: 102, id: 1006 }, '温习第六讲', '讲小青龙汤，写作业之前再听一遍。'],
  ['private-school/add-homework', { ...period, trainingCampTaskId: 210241 }, '写这一课的作业', '写到一半可以放下，草稿替您留着。'],
  ['private-school/homework-list', { ...period, trainingCampTaskId: 210241, userWeekHomeworkId: '2102-210241-own' }, '看看同学怎么写', '先交自己的，再看别人的，会更有意思。'],
  ['private-school/rank', { trainingCampId: 21 }, '学习积分排行榜', '积分只在班里有用，落在后面也能结业。'],
  ['private-school/graduation', { trainingCampId: 21 }, '领取证书', '任务没有全部完成的，先领一张学业证明。'],
  ['private-school/coursePreview', { activityId: 904, courseId: 1 }, '游学前的预习课', '报了线下活动的同学，出发前听完第一讲。'],
  ['my/account-balance/private-school-pay', { trainingCampId: 1 }, '给自己报下一个班', `有同学介绍的，报名时填推荐码${referralCode}，会便宜一些。`],
  ['training-camp/homework-detail', { trainingCampId: 2, trainingCampContentId: 204, trainingCampTaskId: 20412 }, '每日打卡的简答题', '交过当天自测的同学，从这里看自己写了什么。'],
]

/**
 * The pairs are joined with an escaped ampersand because the address stands in an HTML attribute.
 * Values go in unencoded, so they have to be plain numbers or simple text.
 */
function toRow([path, query, name, about]: typeof pages[number]) {
  return `<li><a href="/pages/${path}?${Object.entries(query).map(field => field.join('=')).join('&amp;')}">${name}</a><br>${about}</li>`
}

/** No list shows it. */
export const classNotice: Article = {
  id: 2100,
  category: '医塾',
  title: '伤寒研读班的同学，教室在这里',
  author: '陶俊杰',
  daysAgo: 3,
  countView: 46,
  countFavour: 31,
  countCollect: 22,
  photo: picture('伤寒研读班', 216, 152),
  content: `
    <p>各位同学，研读班已经到第二周。上周有人问作业在哪里交，有人找不到证书，我把这个班要用的几扇门都开在这一页上，收藏起来就不用再问了。</p>
    <ul>${pages.map(toRow).join('')}</ul>
    <p>没有报名的朋友，作业和排行榜也可以看。听课要先报名。</p>`,
}
