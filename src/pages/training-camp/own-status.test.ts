import { expect, it } from 'vitest'
import { ownLook } from './own-status'

it.each([
  ['day', 0, { 1: 'link', 2: 'link', 3: 'quiet', 5: 'quiet', 6: 'plain', 7: 'quiet', 8: 'none', 13: 'quiet' }],
  ['week', 1, { 1: 'task', 3: 'quiet', 5: 'quiet', 6: 'plain', 7: 'task', 8: 'link', 11: 'link', 12: 'task', 13: 'plain' }],
])('how a learner stands in a camp that goes by the %s', (_, type, looks) => {
  const nameOf = (look: ReturnType<typeof ownLook>) => !look ? 'none' : look.isLink ? 'link' : look.isTask ? 'task' : look.isQuiet ? 'quiet' : 'plain'
  const found = Object.keys(looks).map(status => [status, nameOf(ownLook(type, { rankStatus: Number(status), rankStatusDesc: '' }))])
  expect(Object.fromEntries(found)).toEqual(looks)
})
