import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { shownToast } from '@/platform/dialogs'
import { getCurrentPages, navigateTo, redirectTo } from '@/platform/pages'
import { aes_encrypt } from './cipher'
import { directPost } from './direct'
import { connectSession } from './session'

vi.mock('@/platform/pages')

const fetched = vi.fn<typeof fetch>()
const session = { token: '', vuex_appkey: 'key', vuex_imei: '', userBaseInfo: '' as const, askSignIn() {}, $uStore: vi.fn() }
const post = (options?: Parameters<typeof directPost>[2]) => directPost('/api', { materialId: 3 }, options)
const reply = (body: object | string) => fetched.mockResolvedValueOnce(new Response(typeof body === 'string' ? body : JSON.stringify(body)))

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.stubGlobal('fetch', fetched)
  vi.mocked(getCurrentPages).mockReturnValue([{ path: 'pages/my/my' }] as any)
  shownToast.value = ''
  session.token = 'signed-in'
  connectSession(session)
})
afterEach(() => vi.useRealTimers())

it('sends what it is given, and gives the data', async () => {
  reply({ code: 200, msg: '', data: false })
  await expect(post()).resolves.toBe(false)
  expect(fetched.mock.calls[0]![1]!.body).toBe('{"materialId":3}')
})

it.each([
  ['a message', { code: 511, msg: '稍后再来' }, '稍后再来', '稍后再来'],
  ['an unknown code', { code: 1041, msg: '请升级' }, '请升级', ''],
  ['a purse that the page fills', { code: 1022, msg: '余额不足' }, '', ''],
  ['an error page', '<html>502</html>', '系统错误', ''],
])('says what there is to say about %s, a quiet page only what matters', async (_, body, told, toldQuietly) => {
  reply(body)
  await expect(post()).rejects.toMatchObject({ data: body })
  expect(shownToast.value).toBe(told)

  shownToast.value = ''
  reply(body)
  await expect(post({ isQuiet: true })).rejects.toThrow()
  expect(shownToast.value).toBe(toldQuietly)
})

it.each([
  [551, undefined, { courseId: 7 }, aes_encrypt(7)],
  [551, 5, { courseId: 7 }, 5],
  [620, 5, null, 5],
  [620, undefined, { courseId: 7 }, undefined],
  [551, undefined, null, undefined],
])('on code %i opens the sales page of course %s or of the reply\'s', async (code, courseId, data, opened) => {
  reply({ code, msg: '请先购买', data })
  await expect(post({ courseId })).rejects.toThrow()
  expect(shownToast.value).toBe('请先购买')
  expect(vi.mocked(redirectTo).mock.calls).toEqual(opened ? [['/pages/my/account-balance/curriculum', { courseId: opened, isFooterShow: true }]] : [])
})

it('leads nobody to a sales page who has left the page that asked', async () => {
  reply({ code: 551, msg: '请先购买' })
  const asked = post({ courseId: 5 })
  vi.mocked(getCurrentPages).mockReturnValue([{ path: 'pages/my/my' }] as any)
  await expect(asked).rejects.toThrow()
  expect(redirectTo).not.toHaveBeenCalled()
})

it('signs out at once and asks to sign in a second later, however many calls are refused', async () => {
  vi.mocked(navigateTo).mockImplementation(() => Boolean(vi.mocked(getCurrentPages).mockReturnValue([{ path: 'pages/login/login' }] as any)))
  session.$uStore.mockImplementationOnce(() => {}).mockImplementationOnce(() => (session.token = ''))
  for (const code of [100, 527]) {
    reply({ code, msg: '登录已过期' })
    await expect(post({ isQuiet: true })).rejects.toThrow()
  }
  expect(shownToast.value).toBe('登录已过期')
  expect(session.$uStore.mock.calls).toEqual([['vuex_userInfo', ''], ['token', '']])
  expect(navigateTo).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(vi.mocked(navigateTo).mock.calls).toEqual([['/pages/login/login']])
})

it('drops a void app key without a word', async () => {
  reply({ code: 526, msg: '无效' })
  await expect(post()).rejects.toThrow()
  expect(session.$uStore).toHaveBeenCalledWith('vuex_appkey', '')
  expect(shownToast.value).toBe('')
})
