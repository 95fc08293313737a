import type { SignInWithApplePlugin } from '@capacitor-community/apple-sign-in'
import { ExceptionCode, registerPlugin } from '@capacitor/core'
import { shallowRef } from 'vue'
import { isPhoneApp } from './device'
import { toast } from './dialogs'

export interface WeChatUser { openId: string, unionId: string }

const WeChatSignIn = registerPlugin<{ signIn: () => Promise<WeChatUser> }>('WeChatSignIn')
const SignInWithApple = registerPlugin<SignInWithApplePlugin>('SignInWithApple')

/** Signs in with WeChat and returns the WeChat user; undefined when that fails or is cancelled. */
export function signInWithWeChat(): Promise<WeChatUser | undefined> {
  return attempt('微信', async () => {
    if (isPhoneApp)
      return WeChatSignIn.signIn()
    const unionId = await askForAccount('微信')
    return { unionId, openId: `openid-${unionId}` }
  })
}

/** Signs in with Apple and returns the user's Apple id; undefined when that fails or is cancelled. */
export function signInWithApple(): Promise<string | undefined> {
  return attempt('Apple', async () => isPhoneApp ? (await SignInWithApple.authorize()).response.user ?? undefined : askForAccount('Apple'))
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

/** A browser has neither app: the learner chooses an account in a dialog, `app-account.vue`. */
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
