import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useDiscussion } from './discussion'
// loaded by then, so that a busy machine is no slower than the steps below
import '@/platform/live-chat-service'

vi.mock('@/platform/audio')

/** Stands for the chat service and its client, as its documentation has them: of one learner's phones, the service lets in the latest. */
const service = vi.hoisted(() => {
  const clients: any[] = []
  const said: any[] = []
  const EVENT = { SDK_READY: 'ready', MESSAGE_RECEIVED: 'message', NET_STATE_CHANGE: 'net', KICKED_OUT: 'kicked' }
  const TYPES = { CONV_GROUP: 'GROUP', KICKED_OUT_USERSIG_EXPIRED: 'userSigExpired' }
  /** How many answers are lost from now on. */
  const lost = { answers: 0 }

  function create() {
    const listeners: [string, (event: any) => void][] = []
    const client = {
      isIn: false,
      tell: (name: string, data: any) => listeners.filter(([event]) => event === name).forEach(([, listen]) => listen({ data })),
      putOut(type = 'multipleAccount') {
        client.isIn = false
        client.tell(EVENT.KICKED_OUT, { type })
      },
      setLogLevel() {},
      on: (...listener: [string, () => void]) => void listeners.push(listener),
      off: (...[event, listen]: [string, () => void]) => void listeners.splice(listeners.findIndex(known => known[0] === event && known[1] === listen), 1),
      async login() {
        clients.filter(other => other.isIn).forEach(other => other.putOut())
        client.isIn = true
        setTimeout(client.tell, 0, EVENT.SDK_READY, {})
      },
      async updateMyProfile() {},
      async joinGroup() {},
      createTextMessage: ({ to, payload }: any) => ({ to, payload, type: 'TIMTextElem', ID: Math.random() }),
      async sendMessage(message: any) {
        if (!said.includes(message))
          said.push(message)
        if (lost.answers && lost.answers--)
          throw Object.assign(new Error('no answer'), { code: 2801 })
        return { data: { message: { ...message, sequence: said.indexOf(message) + 1 } } }
      },
      async destroy() {
        client.isIn = false
      },
    }
    clients.push(client)
    return client
  }
  return { clients, said, lost, default: { EVENT, TYPES, create } }
})
vi.mock('@tencentcloud/lite-chat', () => service)
vi.mock('@/common/server', () => ({ server: { queryUserSig: async () => ({ sdkAppId: 14, userId: 'x', userSig: 'y' }) } }))

const settle = () => new Promise(resolve => setTimeout(resolve, 30))

/** A phone of the learner's, in a lesson. */
async function enter() {
  const screen = new EventTarget()
  vi.stubGlobal('document', screen)
  const discussion = effectScope().run(() => useDiscussion(() => {}))!
  // the lesson asks every ten seconds
  const wait = async () => {
    discussion.attend('room')
    await settle()
  }
  await wait()
  return { discussion, wait, touch: () => screen.dispatchEvent(new Event('pointerdown')) }
}

const isIn = () => service.clients.map(client => client.isIn)

beforeEach(() => {
  service.clients.length = service.said.length = 0
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

it('of two phones, the one that the learner touches takes part', async () => {
  const [first, second] = [await enter(), await enter()]
  await first.wait()
  await second.wait()
  await first.wait()
  // none puts the other out by itself
  expect(isIn()).toEqual([false, true])

  first.touch()
  await settle()
  await second.wait()
  expect(isIn()).toEqual([false, false, true])
  service.clients.at(-1).tell('message', [{ to: 'room', type: 'TIMTextElem', payload: { text: '听得到吗' }, sequence: 7, time: 0, from: 'z' }])
  expect([first, second].map(({ discussion }) => discussion.comments.map(({ text }) => text))).toEqual([['听得到吗'], []])
  expect(await second.discussion.send('听得到')).toBe(true)
  expect(isIn()).toEqual([false, false, false, true])
})

it('a signature that has run out is renewed without a touch', async () => {
  const phone = await enter()
  service.clients[0].putOut('userSigExpired')
  await phone.wait()
  expect(isIn()).toEqual([false, true])
})

it('a message whose answer was lost is said once, also from another visit', async () => {
  const { discussion } = await enter()
  service.lost.answers = 2
  expect([await discussion.send('好'), await discussion.send('好')]).toEqual([false, false])
  discussion.leave()
  const { discussion: later } = await enter()
  expect(await later.send('好')).toBe(true)
  expect(service.said).toHaveLength(1)
  // by now it is another one
  expect(await later.send('好')).toBe(true)
  expect(service.said).toHaveLength(2)
})
