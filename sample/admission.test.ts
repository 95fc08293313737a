import type { Learner } from './server.ts'
import { expect, it } from 'vitest'
import camps from './camps/home.ts'
import mall from './mall.ts'
import orders, { addCourse } from './orders.ts'
import studyPages from './study-pages.ts'

const fourSeasons = 6
let count = 0
const newLearner = (): Learner => ({ token: `token-88${++count}` })

const buy = (order: object) => (learner: Learner) => orders['/api/course/pay/createOrderV2']({ token: learner.token, payType: 4, addressId: 1, ...order }, learner)

const ask = {
  contents: (learner: Learner, courseId: number) => studyPages['/api/course/getCourseContents4App']({ courseId }, learner),
  lesson: (learner: Learner, materialId: number) => studyPages['/api/course/getUserCourseInfo4AppV3']({ materialId }, learner),
}

it.each<[who: string, prepare: (learner: Learner) => unknown, what: keyof typeof ask, id: number, isOpen: boolean]>([
  ['nobody has paid', () => {}, 'contents', 1, false],
  ['a course is free', () => {}, 'contents', 9, true],
  ['a lesson is on trial', () => {}, 'lesson', 101, true],
  ['only the lesson before is on trial', () => {}, 'lesson', 102, false],
  ['the course was bought', learner => addCourse(learner, 1, 'x'), 'contents', 1, true],
  ['it was another course', learner => addCourse(learner, 2, 'x'), 'contents', 1, false],
  ['it was bought for a friend', buy({ courseId: fourSeasons, productType: 1, amount: 49, isForGiving: 1 }), 'contents', fourSeasons, false],
  ['the year card is on trial', buy({ productType: 16, roleType: 2, amount: 9.9 }), 'contents', fourSeasons, true],
  ['a camp studies the lesson', learner => camps['/api/trainingCamp/tcSignUpWeek']({ trainingCampId: 2 }, learner, undefined), 'lesson', 107, true],
  ['the camp studies another', learner => camps['/api/trainingCamp/tcSignUpWeek']({ trainingCampId: 2 }, learner, undefined), 'lesson', 102, false],
  ['a class studies it', buy({ courseId: 2, productType: 13, amount: 98 }), 'lesson', 302, true],
  ['an activity is prepared for with it', buy({ courseId: 903, productType: 19, amount: 88 }), 'lesson', 302, true],
])('%s', (_, prepare, what, id, isOpen) => {
  const learner = newLearner()
  prepare(learner)
  const open = () => ask[what](learner, id)
  if (isOpen)
    expect(open()).toBeTruthy()
  else
    expect(open).toThrow(expect.objectContaining({ code: 551, data: { courseId: what === 'lesson' ? Math.floor(id / 100) : id } }))
})

it('a course that one has is not sold again for coins', () => {
  const learner = newLearner()
  const order = () => mall['/api/product/dealProductOrderNew']({ token: learner.token, productId: 305, num: 1, payType: 15, realPrice: 0, coinNum: 1800 }, learner)
  addCourse(learner, 13, 'x')
  expect(order).toThrow('这门课您已经有了')
})
