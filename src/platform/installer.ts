import type { PluginListenerHandle } from '@capacitor/core'
import { registerPlugin } from '@capacitor/core'
import { placeInCache } from './cache'
import { isPhoneApp } from './device'

type OnProgress = (received: number, total: number) => void

/** Opens the system's installer. True when the new version is there already: on a phone the learner has the last word. */
export type Install = () => Promise<boolean>

interface Progress { url: string, bytes: number, contentLength: number }

const FileTransfer = registerPlugin<{
  downloadFile: (file: { url: string, path: string, progress: boolean }) => Promise<unknown>
  addListener: (event: 'progress', run: (progress: Progress) => void) => Promise<PluginListenerHandle>
}>('FileTransfer')

const FileOpener = registerPlugin<{ open: (file: { filePath: string, contentType: string }) => Promise<void> }>('FileOpener')

/** Brings a new version of the app to the phone, and gives what installs it. */
export async function downloadPackage(url: string, onProgress: OnProgress): Promise<Install> {
  if (!isPhoneApp)
    return downloadInBrowser(url, onProgress)
  const path = await placeInCache('update.apk')
  const listener = await FileTransfer.addListener('progress', progress => progress.url === url && onProgress(progress.bytes, progress.contentLength))
  try {
    await FileTransfer.downloadFile({ url, path, progress: true })
  }
  finally {
    listener.remove()
  }
  return async () => {
    await FileOpener.open({ filePath: path, contentType: 'application/vnd.android.package-archive' })
    return false
  }
}

/** A browser fetches the package as a phone does. It has no installer, but takes only what one would take. */
async function downloadInBrowser(url: string, onProgress: OnProgress): Promise<Install> {
  const reply = await fetch(url)
  if (!reply.ok)
    throw new Error(`status ${reply.status}`)
  const total = Number(reply.headers.get('Content-Length'))
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let received = 0
  for (const reader = reply.body!.getReader(); ;) {
    const { value } = await reader.read()
    if (!value)
      break
    pieces.push(value)
    received += value.length
    onProgress(received, total)
  }
  return async () => {
    if (await new Blob(pieces).slice(0, 2).text() !== 'PK')
      throw new Error('no package')
    await new Promise(resolve => setTimeout(resolve, 1000))
    return true
  }
}
