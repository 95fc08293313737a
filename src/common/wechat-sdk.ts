import { useScriptTag } from '@vueuse/core'
import { config } from '@/config'
import { isInWeChat, isIos } from '@/platform/device'
import { request } from '@/platform/http'

interface WeChatSdk {
  config: (settings: object) => void
  ready: (run: () => void) => void
  error: (run: (failure: { errMsg: string }) => void) => void
}

/** Asks WeChat to allow the tag that starts the phone app on this page. False when it refuses. */
export async function allowLaunchTag(): Promise<boolean> {
  if (!isInWeChat())
    return false
  try {
    await readySdk()
    return true
  }
  catch (error) {
    console.warn('no tag to start the app', (error as Error).message)
    return false
  }
}

async function readySdk() {
  const scope = globalThis as { wx?: WeChatSdk }
  if (!scope.wx) {
    if (!config.wechatSdkUrl)
      throw new Error('no SDK')
    await useScriptTag(config.wechatSdkUrl, undefined, { manual: true }).load()
  }
  // on an iPhone, the signature must be for the address under which the page was first opened
  const opened = isIos ? performance.getEntriesByType('navigation')[0]!.name : location.href
  const { data: reply } = await request({ method: 'GET', url: config.wechatSignatureUrl, data: { url: opened.split('#')[0] } })
  const { appId, timestamp, nonceStr, signature } = reply.data
  return new Promise<void>((resolve, reject) => {
    scope.wx!.config({ appId, timestamp, nonceStr, signature, jsApiList: ['checkJsApi'], openTagList: ['wx-open-launch-app'] })
    scope.wx!.ready(resolve)
    scope.wx!.error(({ errMsg }) => reject(new Error(errMsg)))
  })
}
