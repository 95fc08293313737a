import type { Message } from '@tencentcloud/lite-chat'
import type { ChatListener, ChatMessage, LiveChat } from './live-chat'
import TencentCloudChat from '@tencentcloud/lite-chat'

const { EVENT, TYPES } = TencentCloudChat

/** Without a network the client tries for ever, and the learner would wait as long. */
function inTime<Result>(work: Promise<Result>) {
  return Promise.race([work, new Promise<never>((_, reject) => setTimeout(reject, 10_000, new Error('no answer')))])
}

/** There is one client for each application, so the next room opens once the last is left. */
let leaving = Promise.resolve()

function toChatMessage({ to, type, payload, sequence, time, from, nick, avatar }: Message): ChatMessage {
  return { group: to, type: String(type), payload, sequence, time, from, nick, avatar }
}

/** The client of the chat service, Tencent Cloud IM. */
export async function openServiceChat(SDKAppID: number, { hear, end }: ChatListener): Promise<LiveChat> {
  await leaving
  const client = TencentCloudChat.create({ SDKAppID })
  // below this level, it logs the learner's signature
  client.setLogLevel(2)
  let getReady = () => {}
  const isReady = new Promise<void>(resolve => (getReady = resolve))
  const listeners: [event: string, listen: (event: { data: any }) => void][] = [
    [EVENT.SDK_READY, getReady],
    [EVENT.MESSAGE_RECEIVED, ({ data }) => hear(data.map(toChatMessage))],
    [EVENT.NET_STATE_CHANGE, ({ data }) => console.info('live chat:', data.state)],
    [EVENT.KICKED_OUT, ({ data }) => {
      console.warn('live chat: signed out,', data.type)
      end(data.type !== TYPES.KICKED_OUT_USERSIG_EXPIRED)
    }],
  ]
  listeners.forEach(listener => client.on(...listener))

  return {
    async signIn({ userId, userSig }, profile) {
      await inTime(client.login({ userID: userId, userSig }).then(() => isReady))
      await inTime(client.updateMyProfile(profile))
    },
    async join(groupID) {
      await inTime(client.joinGroup({ groupID }))
    },
    write: (group, text) => client.createTextMessage({ to: group, conversationType: TYPES.CONV_GROUP, payload: { text } }),
    async send(message) {
      // a message bears a number of its own, by which the service and all who listen know it again
      const { data } = await inTime(client.sendMessage(message as Message))
      return data.message.sequence
    },
    leave() {
      // the next room's client would call them, too
      listeners.forEach(listener => client.off(...listener))
      leaving = inTime(client.destroy()).catch((error: Error) => console.warn('live chat: not left,', error.message))
      return leaving
    },
  }
}
