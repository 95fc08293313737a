/** A learner's account at the chat service. The signature is a password. */
export interface ChatAccount { sdkAppId: number | string, userId: string, userSig: string }

/** What the others see of a learner. */
interface ChatProfile { nick: string, avatar: string }

/** A message as the chat service delivers it. */
export interface ChatMessage {
  /** The group it was sent to. */
  group: string
  /** "TIMTextElem" is a text, "TIMCustomElem" a notice for the app. */
  type: string
  payload: { text?: string, data?: string }
  /** The message's number within the group. */
  sequence: number
  /** In seconds. */
  time: number
  from: string
  nick?: string
  avatar?: string
}

/** A text on its way to a group. However often it is sent, it stays one message, which nobody gets twice. */
export type OwnMessage = object

/** A group chat, from signing in to leaving. */
export interface LiveChat {
  signIn: (account: ChatAccount, profile: ChatProfile) => Promise<void>
  join: (group: string) => Promise<void>
  write: (group: string, text: string) => OwnMessage
  /** Gives the message's number within the group. */
  send: (message: OwnMessage) => Promise<number | undefined>
  leave: () => Promise<void>
}

export interface ChatListener {
  hear: (messages: ChatMessage[]) => void
  /** The service has put the learner out, mostly because they came in on another phone. Else only a new signature is needed. */
  end: (isElsewhere: boolean) => void
}

/** Leads to the chat service, or to the sample servers as long as the course server names no application there. */
export async function openLiveChat({ sdkAppId }: ChatAccount, listener: ChatListener): Promise<LiveChat> {
  const id = Number(sdkAppId)
  return id > 0
    ? (await import('./live-chat-service')).openServiceChat(id, listener)
    : (await import('./live-chat-sample')).openSampleChat(listener)
}
