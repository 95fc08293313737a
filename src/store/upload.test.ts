import { beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { store } from '.'
import { createPictures } from './upload'

const send = vi.hoisted(() => vi.fn())
const slimPhoto = vi.hoisted(() => vi.fn(async photo => photo))
vi.mock('@/common/server', () => ({ server: { weekHomeworkImgUpload: send } }))
vi.mock('@/platform/photos', () => ({ pickPhotos: async () => [new Blob()], slimPhoto }))
vi.mock('@/platform/kept-photos', () => ({ keepPhoto: async () => {}, dropPhoto: async () => {}, keptPhotos: async () => [] }))

const signIn = (userId: number) => Object.assign(store, { token: `token-${userId}`, userBaseInfo: { userId, alias: '', face: '', phone: '' } })
const settle = () => new Promise(resolve => setTimeout(resolve))

beforeEach(() => signIn(1))

it('sends pictures in nobody\'s name but that of who has chosen them', async () => {
  const addresses: string[] = []
  const { arriving, chooseImages, goOn } = createPictures('weekHomeworkImgUpload', 'homework-1', addresses)
  send.mockRejectedValueOnce(new HttpFailure({})).mockImplementation(async () => `picture-${send.mock.calls.length}`)
  await chooseImages('album', 9)
  await settle()
  expect(arriving).toMatchObject([{ isCutOff: true }])

  // a slow phone still makes the next one smaller while somebody else signs in
  let slimmed = (_: Blob) => {}
  slimPhoto.mockReturnValueOnce(new Promise(resolve => (slimmed = resolve)))
  await chooseImages('album', 9)
  signIn(2)
  slimmed(new Blob())
  await settle()
  signIn(1)
  goOn()
  await settle()
  expect(send.mock.calls.map(([{ token }]) => token)).toEqual(['token-1', 'token-1', 'token-1'])
  expect(addresses).toHaveLength(2)
})

it('goes on with a picture that was refused because the session was over', async () => {
  const { arriving, chooseImages, goOn } = createPictures('weekHomeworkImgUpload', 'homework-1', [])
  send.mockImplementationOnce(async () => {
    store.token = ''
    throw new HttpFailure({ statusCode: 200, data: { code: 527, msg: '登录已过期', data: null } })
  })
  await chooseImages('album', 9)
  await settle()
  signIn(1)
  goOn()
  await settle()
  expect(arriving).toEqual([])
})
