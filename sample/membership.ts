import type { Endpoints, Streams } from './server.ts'
import { toCard } from './course-centre.ts'
import { courses } from './courses.ts'
import { isInYearCard, yearCard } from './orders.ts'
import { paged } from './server.ts'

const memberCourses = courses.filter(isInYearCard)
const tags = [...new Set(memberCourses.map(({ tag }) => tag))].map((tagName, index) => ({ tagId: index + 1, tagName }))

const rights = [
  ['会员课程', '年卡有效期内，标着“会员免费”的课程都能学，不限次数。'],
  ['名医经验', '按病查看历代名医的方药经验和医案。它们供学习参考，不能代替看病。'],
  ['秘典问答', '学员提问，老师作答。会员可以逐篇翻看。'],
  ['电子书', '标着“会员专属”的书，年卡有效期内都能读。'],
  ['下载', '年卡会员可以在手机里存二十讲，平时是十讲。'],
  ['会员价', '其余的课程，按页面上的会员价购买。'],
]

const style = `body{max-width:600px;margin:auto;padding:12px 20px 40px;color:#2a2420;font:16px/1.75 sans-serif}
h1{font:600 22px/1.5 serif}h2{margin:24px 0 4px;font:600 17px/1.5 serif}p{margin:0;color:#625a53}`

/** The web site's page that tells what members have. */
export const rightsStreams: Streams = {
  '/member-rights': (_, __, response) => {
    response.setHeader('Content-Type', 'text/html; charset=utf-8')
    response.end(`<!doctype html><html lang="zh-CN"><meta name="viewport" content="width=device-width"><title>会员权益</title><style>${style}</style>
      <h1>青穹会员有什么</h1>${rights.map(([name, about]) => `<h2>${name}</h2><p>${about}</p>`).join('')}</html>`)
  },
}

export default {
  '/api/course/v3/getYearCardUrl': () => ['/sample/member-rights'],
  '/api/lectures/yearCardCourseTagList': () => tags,
  '/api/lectures/yearCardCourseList': ({ tagId, ...page }) => {
    const tag = tags.find(tag => tag.tagId === Number(tagId))?.tagName
    const { records, ...rest } = paged(memberCourses.filter(course => !tag || course.tag === tag), page)
    return { ...rest, records: records.map(course => ({ ...toCard(course), yearCardCourseId: yearCard.id })) }
  },
} satisfies Endpoints
