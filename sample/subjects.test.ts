import { expect, it } from 'vitest'
import { gather } from './subjects.ts'

const reply = () => 'reply'

it('puts the endpoints of all files together', () => {
  const endpoints = gather({ './courses.ts': { '/list': reply }, './drawing.ts': undefined, './camps/tasks.ts': { '/tasks': reply } })
  expect(Object.keys(endpoints)).toEqual(['/list', '/tasks'])
})

it('names the two files that answer the same path', () => {
  expect(() => gather({ './courses.ts': { '/list': reply }, './camps/tasks.ts': { '/list': reply } }))
    .toThrow('/list is answered by both ./courses.ts and ./camps/tasks.ts')
})
