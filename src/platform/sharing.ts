import { ExceptionCode, registerPlugin } from '@capacitor/core'
import { isPhoneApp } from './device'
import { toast } from './dialogs'

/** A shared link as it appears in a chat. */
export interface ShareCard {
  provider: 'weixin' | 'qq'
  /** Where to share to, a chat or the timeline, as the share service names it. */
  scene: 'WXSceneSession' | 'WXSenceTimeline'
  /** 0 is WeChat's card for a web page, 1 that of QQ. */
  form: 0 | 1
  link: string
  title: string
  summary: string
  picture: string
}

const Sharing = registerPlugin<{ share: (card: ShareCard) => Promise<unknown> }>('Sharing')

/** Shares a card through WeChat or QQ. False when it was not shared. */
export async function share(card: ShareCard): Promise<boolean> {
  try {
    await (isPhoneApp ? Sharing.share(card) : shareInBrowser(card))
    return true
  }
  catch (error) {
    const { code, message } = error as { code?: string, message: string }
    console.warn('fail:', message)
    if (code === ExceptionCode.Unimplemented)
      toast('这个版本不支持分享')
    return false
  }
}

/** A browser cannot open these apps: use its own share menu, or copy the link. */
async function shareInBrowser({ link, title, summary }: ShareCard) {
  if (navigator.share)
    return navigator.share({ url: link, title, text: summary })
  await navigator.clipboard.writeText(link)
  toast('链接已复制，粘贴给朋友就可以了')
}
