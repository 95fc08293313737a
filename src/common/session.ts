/** What these rooms need of the store above them. Start-up hands the store in. */
export interface Session {
  readonly token: string
  readonly vuex_appkey: string
  readonly vuex_imei: string
  readonly userBaseInfo: { userId?: number | string } | ''
  $uStore: (name: string, value: unknown) => void
  /** Offers to sign in, for what a guest cannot open. */
  askSignIn: () => void
}

export let session: Session
/** Asks for a new app key, keeps it and gives it. */
export let renewAppKey: () => Promise<string>

export function connectSession(store: Session, askForKey: typeof renewAppKey = async () => '') {
  session = store
  renewAppKey = askForKey
}
