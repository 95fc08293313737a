import type { PlayCredentials } from './video-service'
import { Capacitor } from '@capacitor/core'
import { getPlayUrl } from './video-service'

/** A film on the web or among the app's own files, as a file or a playlist, or leave to play one of the video service. */
export type VideoSource = PlayCredentials | { uri: string }

const isPlaylist = (url: string) => new URL(url, location.href).pathname.endsWith('.m3u8')

/** Puts a film into the element, until the signal takes it out. What goes wrong later is the element's "error". */
export async function loadVideo(video: HTMLVideoElement, source: VideoSource, signal: AbortSignal): Promise<void> {
  // a web view reaches the phone's files under an address of their own, but its system player does not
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
