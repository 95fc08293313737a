import { expect, it } from 'vitest'
import signIn from './sign-in.ts'

it('knows each Apple account again, whatever its id is made of', () => {
  const [first, second, again] = ['amber', 'birch', 'amber'].map(appleUid => signIn['/api/login/appleLogin']({ appleUid }))
  expect(second!.token).not.toBe(first!.token)
  expect(second!.userBaseInfo.userId).not.toBe(first!.userBaseInfo.userId)
  expect(again).toEqual(first)
})
