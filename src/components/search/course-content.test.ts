import type { CourseContent } from './course-content'
import { beforeEach, expect, it, vi } from 'vitest'
import { writeIdentifier } from '@/common/cipher'
import { connectSession } from '@/common/session'
import { navigateTo } from '@/platform/pages'
import { store } from '@/store'
import { pause } from '@/store/playback/queue'
import { openCourseContent } from './course-content'

vi.mock('@/platform/pages')
vi.mock('@/store/playback/queue', () => ({ pause: vi.fn() }))

const title = '桂枝'
const content: CourseContent = { id: 3, title, s_type: 5, business_id: 9, course_id: 1 }
const ofLesson = { courseId: 1, materialId: 3, title }
const [study, reader, album, sales] = ['/pages/listening/curriculum/curriulum-detail-video', '/pages/listening/curriculum/curriulum-article', '/pages/listening/curriculum/curriculum-article-list', '/pages/my/account-balance/curriculum']
const article = { ...ofLesson, articleid: writeIdentifier(9), conType: 0, isLearn: 0 }

beforeEach(() => {
  connectSession(store)
  store.$reset()
  store.token = 't'
  vi.clearAllMocks()
})

it.each([
  ['sound, in its course', {}, {}, study, { ...ofLesson, id: 9, isCollection: true }, true],
  ['an article', { s_type: 0 }, {}, reader, article, false],
  ['an album of articles', { s_type: '8' }, {}, album, { ...ofLesson, isLearn: 0 }, false],
  ['a free film as a trial', { s_type: 3, isHidden: 1 }, {}, sales, { courseId: 1, isAudition: true, videoId: 9, conType: 3 }, true],
  ['a free article as a trial', { s_type: 0, is_hidden: 1 }, {}, sales, { courseId: 1, isAudition: true, videoId: 9, conType: 0 }, true],
  ['the course where the learner left it', { is_hidden: 1 }, { isContinued: true }, study, { ...ofLesson, isPlay: 0 }, true],
  ['an article in a course that goes on', { s_type: 0, is_hidden: 1 }, { isContinued: true }, reader, article, false],
])('opens %s', (_, fields, opening, page, query, isSilent) => {
  openCourseContent({ ...content, ...fields }, opening)
  expect(navigateTo).toHaveBeenCalledExactlyOnceWith(page, query)
  expect(pause).toHaveBeenCalledTimes(isSilent ? 1 : 0)
})

it('asks a guest to sign in', () => {
  const ask = vi.spyOn(store, 'askSignIn').mockReturnValue()
  store.token = ''
  openCourseContent(content)
  expect([ask, navigateTo, pause].map(call => vi.mocked(call).mock.calls.length)).toEqual([1, 0, 0])
  openCourseContent(content, { isContinued: true })
  expect(navigateTo).toHaveBeenCalledOnce()
})
