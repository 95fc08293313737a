import type { Message } from '@tencentcloud/lite-chat'
import type { ChatMessage, LiveChat } from './live-chat'
import TencentCloudChat from '@tencentcloud/lite-chat'

const { EVENT } = TencentCloudChat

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
export async function openServiceChat(SDKAppID: number, hear: (messages: ChatMessage[]) => void): Promise<LiveChat> {
  await leaving
  const client = TencentCloudChat.create({ SDKAppID })
  // below this level, it logs the learner's signature
  client.setLogLevel(2)
  const isReady = new Promise<void>(resolve => client.on(EVENT.SDK_READY, () => resolve()))
  client.on(EVENT.MESSAGE_RECEIVED, ({ data }: { data: Message[] }) => hear(data.map(toChatMessage)))
  client.on(EVENT.NET_STATE_CHANGE, ({ data }: { data: { state: string } }) => console.info('live chat:', data.state))
  client.on(EVENT.KICKED_OUT, ({ data }: { data: { type: string } }) => console.warn('live chat: signed out,', data.type))

  return {
    async signIn({ userId, userSig }, profile) {
      await inTime(client.login({ userID: userId, userSig }).then(() => isReady))
      await inTime(client.updateMyProfile(profile))
    },
    async join(groupID) {
      await inTime(client.joinGroup({ groupID }))
    },
    async send(group, text) {
      const message = client.createTextMessage({ to: group, conversationType: TencentCloudChat.TYPES.CONV_GROUP, payload: { text } })
      const { data } = await inTime(client.sendMessage(message))
      return data.message.sequence
    },
    leave() {
      leaving = inTime(client.destroy()).catch((error: Error) => console.warn('live chat: not left,', error.message))
      return leaving
    },
  }
}
