import type { MediaSessionAction } from '@capgo/capacitor-media-session'
import { MediaSession } from '@capgo/capacitor-media-session'
import { silence } from './silence'

/** The track to play, with what the lock screen shows. */
export interface Track { title: string, singer: string, coverImgUrl: string, src: string }

export interface AudioEvents {
  playing: () => void
  /** Playback waits for more data and then continues by itself. */
  waiting: () => void
  paused: () => void
  ended: () => void
  /** The browser refuses to play sound until the learner has touched the page. */
  blocked: () => void
  time: (seconds: number, length: number) => void
  failed: (reason: 'network' | 'file') => void
  /** Something on a page begins to sound. */
  interrupted: () => void
  /** The lock screen or a headset asks to go on. */
  resume: () => void
  /** Another track was requested on the lock screen or a headset. */
  skip: (direction: 'previous' | 'next') => void
}

let sound: HTMLAudioElement | undefined
let heard: Partial<AudioEvents> = {}

/** Sets the one listener for the events of the app's audio player. */
export function hearAudio(events: Partial<AudioEvents>) {
  heard = events
  // this player stands in no page
  document.addEventListener('play', () => heard.interrupted?.(), { capture: true })
}

function player() {
  if (sound)
    return sound
  const audio = sound = new Audio()
  audio.preload = 'auto'
  audio.onplaying = () => {
    tellPhone('playing')
    heard.playing?.()
  }
  audio.onwaiting = () => heard.waiting?.()
  // ignore the pause event at the end of a track, and one that arrives after playback was resumed
  audio.onpause = () => {
    if (audio.ended || !audio.paused)
      return
    tellPhone('paused')
    heard.paused?.()
  }
  // in the background, start the next track at once, before the phone suspends the app
  audio.onended = () => {
    heard.ended?.()
    if (audio.ended)
      tellPhone('paused')
  }
  audio.ondurationchange = audio.ontimeupdate = () => heard.time?.(audio.currentTime, length())
  // a track that was left in its last second starts from the beginning
  audio.onloadedmetadata = () => {
    if (length() && audio.currentTime > length() - 1)
      audio.currentTime = 0
  }
  audio.onerror = () => {
    const isCutOff = audio.error?.code === MediaError.MEDIA_ERR_NETWORK || !navigator.onLine
    heard.failed?.(isCutOff ? 'network' : 'file')
  }
  const actions: Partial<Record<MediaSessionAction, (seconds: number) => void>> = {
    play: () => heard.resume?.(),
    pause: () => pauseAudio(),
    previoustrack: () => heard.skip?.('previous'),
    nexttrack: () => heard.skip?.('next'),
    seekto: seekAudio,
  }
  for (const [action, run] of Object.entries(actions))
    onPhone(MediaSession.setActionHandler({ action: action as MediaSessionAction }, ({ seekTime }) => run(seekTime ?? 0)))
  return audio
}

function length() {
  return Number.isFinite(sound?.duration) ? sound!.duration : 0
}

/** Loads another track and plays it. */
export function loadAudio({ title, singer, coverImgUrl, src }: Track, startAt = 0) {
  const audio = player()
  audio.src = src
  if (startAt > 0)
    audio.currentTime = startAt
  onPhone(MediaSession.setMetadata({ title, artist: singer, artwork: coverImgUrl ? [{ src: new URL(coverImgUrl, location.href).href }] : [] }))
  return playAudio()
}

export async function playAudio() {
  silence(document)
  try {
    await player().play()
  }
  catch (error) {
    // other errors need no report: another track or a pause interrupted the start, or the "error" event has reported it
    if ((error as Error).name === 'NotAllowedError')
      heard.blocked?.()
  }
}

export function pauseAudio() {
  sound?.pause()
}

export function seekAudio(seconds: number) {
  const audio = player()
  audio.currentTime = length() ? Math.min(seconds, length()) : seconds
  tellPhone(audio.paused ? 'paused' : 'playing')
}

export function setAudioRate(rate: number) {
  const audio = player()
  // the element resets its speed to the default speed when a new source is loaded
  audio.defaultPlaybackRate = audio.playbackRate = rate
  tellPhone(audio.paused ? 'paused' : 'playing')
}

function tellPhone(playbackState: 'playing' | 'paused') {
  onPhone(MediaSession.setPlaybackState({ playbackState }))
  if (length())
    onPhone(MediaSession.setPositionState({ duration: length(), position: Math.min(sound!.currentTime, length()), playbackRate: sound!.playbackRate }))
}

/** The lock screen is optional: without it, playback continues. */
function onPhone(call: Promise<void>) {
  call.catch(() => {})
}
