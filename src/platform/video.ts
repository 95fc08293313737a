import type { PlayCredentials } from './video-service'
import { Capacitor } from '@capacitor/core'
import { getPlayUrl } from './video-service'

/** The address of a video or playlist, on the web or on the phone, or the credentials for a video of the video service. */
export type VideoSource = PlayCredentials | { uri: string }

const isPlaylist = (url: string) => new URL(url, location.href).pathname.endsWith('.m3u8')

/** Loads a video into the element, and removes it when the signal is aborted. Later problems are the element's "error" events. */
export async function loadVideo(video: HTMLVideoElement, source: VideoSource, signal: AbortSignal): Promise<void> {
  // a web view needs a converted address for the phone's files, but the system's player needs the original one
  const isFile = 'uri' in source && source.uri.startsWith('file:')
  const url = 'uri' in source ? (isFile ? Capacitor.convertFileSrc(source.uri) : source.uri) : await getPlayUrl(source)
  if (signal.aborted)
    return
  if (isPlaylist(url) && (isFile || !video.canPlayType('application/vnd.apple.mpegurl')))
    return loadPlaylist(video, url, signal)
  video.src = url
  signal.addEventListener('abort', () => {
    video.removeAttribute('src')
    video.load()
  })
}

async function loadPlaylist(video: HTMLVideoElement, url: string, signal: AbortSignal) {
  const { default: Hls } = await import('hls.js/light')
  if (signal.aborted)
    return
  const hls = new Hls({ capLevelToPlayerSize: true })
  hls.on(Hls.Events.ERROR, (_, { fatal }) => fatal && video.dispatchEvent(new Event('error')))
  hls.loadSource(url)
  hls.attachMedia(video)
  signal.addEventListener('abort', () => hls.destroy())
}
