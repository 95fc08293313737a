import { createServer as listen, request } from 'node:http'
import { afterAll, beforeAll, expect, it } from 'vitest'
import orders from './orders.ts'
import { createServer } from './server.ts'

const server = listen(createServer({}))
beforeAll(() => new Promise<void>(resolve => server.listen(0, 'localhost', resolve)))
afterAll(() => void server.close())

it.each([
  ['/media/pine-moon.mp3', 200],
  ['/media/pine-moon/lesson.mp3', 200],
  ['/media/none.mp3', 404],
  ['/media//lesson../server.ts', 404],
  ['/media/lesson../lesson../package.json', 404],
  ['/media/..%2Fserver.ts', 404],
])('answers %s with %d', async (path, status) => {
  const { port } = server.address() as { port: number }
  // as it stands: `fetch` would tidy the path
  expect(await new Promise(resolve => request({ port, path }, reply => resolve(reply.destroy().statusCode)).end())).toBe(status)
})

it.each([[12, 7], [19, 901], [1, 1]])('sells nothing of kind %d for less than nothing', (productType, courseId) => {
  const order = { token: 't', courseId, productType, payType: 4, amount: -500 }
  expect(() => orders['/api/course/pay/createOrderV2'](order, { token: 't' })).toThrow('价格有变化')
})
