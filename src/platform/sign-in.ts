import { ExceptionCode, registerPlugin } from '@capacitor/core'
import { shallowRef } from 'vue'
import { isPhoneApp } from './device'
import { toast } from './dialogs'

export interface WeChatUser { openId: string, unionId: string }

const WeChatSignIn = registerPlugin<{ signIn: () => Promise<WeChatUser> }>('WeChatSignIn')
const SignInWithApple = registerPlugin<{ authorize: () => Promise<{ response: { user: string } }> }>('SignInWithApple')

/** Lets the learner sign in to WeChat, and gives who they are there; undefined when they do not. */
export function signInWithWeChat(): Promise<WeChatUser | undefined> {
  return attempt('微信', async () => {
    if (isPhoneApp)
      return WeChatSignIn.signIn()
    const unionId = await askForAccount('微信')
    return { unionId, openId: `openid-${unionId}` }
  })
}

/** The same with Apple; gives the id under which Apple knows the learner here. */
export function signInWithApple(): Promise<string | undefined> {
  return attempt('Apple', async () => isPhoneApp ? (await SignInWithApple.authorize()).response.user : askForAccount('Apple'))
}

async function attempt<Account>(provider: string, signIn: () => Promise<Account>): Promise<Account | undefined> {
  try {
    return await signIn()
  }
  catch (error) {
    const { code, message } = error as { code?: string, message: string }
    console.warn('not signed in with', provider, message)
    if (code === ExceptionCode.Unimplemented)
      toast(`这个版本不支持${provider}登录`)
  }
}

/** A browser has neither app to ask: the app's own view lets the learner choose who they are. */
export const openAccountChoice = shallowRef<{ provider: string, choose: (account?: string) => void }>()

function askForAccount(provider: string): Promise<string> {
  openAccountChoice.value?.choose()
  return new Promise((resolve, reject) => {
    openAccountChoice.value = {
      provider,
      choose(account) {
        openAccountChoice.value = undefined
        account ? resolve(account) : reject(new Error('cancelled'))
      },
    }
  })
}
