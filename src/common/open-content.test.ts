import { expect, it, vi } from 'vitest'
import { navigateTo } from '@/platform/pages'
import { writeIdentifier } from './cipher'
import { findKnowledge, openContent } from './open-content'

vi.mock('@/platform/pages')

const id = writeIdentifier(7)

it.each([
  ['an article', () => openContent(0, 7, { title: '桂枝' }), '/pages/find/article', { articleid: id, isShare: 0, title: '桂枝' }],
  ['a topic, numbered as text', () => openContent('4', 7), '/pages/find/find-detail-tab', { specialId: id, isShare: 0 }],
  ['a course', () => openContent('course', 7), '/pages/my/account-balance/curriculum', { courseId: 7 }],
])('opens %s', (_, open, page, query) => {
  open()
  expect(navigateTo).toHaveBeenLastCalledWith(page, query)
})

it.each([
  ['a disease', 5, '/pages/knowledge/disease', { id }],
  ['an acupoint', '6', '/pages/knowledge/meridian-point', { id: 7, aes_id: id }],
])('finds the page of %s', (_, kind, to, query) => expect(findKnowledge(kind, 7)).toEqual({ to, query }))

it('opens nothing for kinds that it does not know', () => {
  vi.mocked(navigateTo).mockClear()
  expect([openContent(3, 7), openContent('toString', 7), findKnowledge(9, 7)]).toEqual([false, false, undefined])
  expect(navigateTo).not.toHaveBeenCalled()
})
