import { expect, it, vi } from 'vitest'
import { connectSession } from '@/common/session'
import { HttpFailure, request, transferFailures } from '@/platform/http'
import { store } from '@/store'
import { reportReading } from './reading'
import { learner } from './records'

vi.mock('@/platform/http', async original => ({ ...await original<object>(), request: vi.fn() }))

const sent = vi.mocked(request)
const signIn = (userId: number) => Object.assign(store, { token: `token-${userId}`, userBaseInfo: { userId, alias: '', face: '', phone: '' } })
const book = { bookId: 1, materialId: 2 }
const readTime = (readTime: number) => reportReading({ ...book, ...learner(), readTime })
const readPage = (conId: number, readProcess: number) => reportReading({ ...book, ...learner(), duration: 0, readProcess, conId, albumId: 0, conType: 5 })

/** What went out about books since the last look: the token, and how much was read. */
function reports() {
  const bodies = sent.mock.calls.filter(([{ url }]) => url.includes('/bookRead')).map(([{ data }]) => data as Record<string, any>)
  sent.mockClear()
  return bodies.map(({ token, userId, conId, readProcess, readTime }) => readTime ? [userId, readTime] : [token, conId, readProcess])
}

it('keeps what no server has taken for its reader, and tells it once', async () => {
  connectSession(store)
  localStorage.setItem('isPrivacy', 'true')
  signIn(9)
  sent.mockRejectedValue(new HttpFailure({ errMsg: transferFailures.timeout }))
  await readTime(30)
  // a browser without a network words its failures in the same way
  store.isNetwork = false
  await readTime(40)
  store.isNetwork = true
  sent.mockRejectedValue(new HttpFailure({ errMsg: transferFailures.unreachable }))
  for (const report of [readPage(7, 50), readTime(60), readPage(7, 100), readPage(7, 75), readTime(60), readPage(8, 20)])
    await report
  // the session has ended
  sent.mockResolvedValue({ data: { code: 527 } } as any)
  await readPage(527, 100)
  reports()

  sent.mockImplementation(async () => ({ data: { code: 200, data: null } }) as any)
  signIn(10)
  await readTime(5)
  await new Promise(resolve => setTimeout(resolve))
  expect(reports()).toEqual([[10, 5]])

  signIn(9)
  await readPage(8, 40)
  await new Promise(resolve => setTimeout(resolve))
  expect(reports().sort()).toEqual([[9, 40], [9, 60], [9, 60], ['token-9', 527, 100], ['token-9', 7, 100], ['token-9', 8, 40]])
})

it('a report that a server refuses holds up no other, is told once more at the next start, and then given up', async () => {
  const told = async () => {
    await new Promise(resolve => setTimeout(resolve))
    return reports().map(([, conId]) => conId)
  }
  sent.mockRejectedValue(new HttpFailure({ errMsg: transferFailures.unreachable }))
  await readPage(21, 10)
  await readPage(22, 20)
  reports()
  sent.mockImplementation(async ({ data }) => ({ data: { code: (data as any).conId === 21 ? 500 : 200, data: null } }) as any)
  await readPage(23, 30)
  expect(await told()).toEqual([23, 21, 22])
  await readPage(24, 30)
  expect(await told()).toEqual([24])

  for (const left of [[21], []]) {
    vi.resetModules()
    const { store: restarted } = await import('@/store')
    const session = await import('@/common/session')
    session.connectSession(restarted)
    Object.assign(restarted, { token: 'token-9', userBaseInfo: store.userBaseInfo })
    await import('./reading')
    expect(await told()).toEqual(left)
  }
})
