import type { MediaSessionAction } from '@capgo/capacitor-media-session'
import { MediaSession } from '@capgo/capacitor-media-session'

/** What is played, and what the lock screen shows of it. */
export interface Track { title: string, singer: string, coverImgUrl: string, src: string }

export interface AudioEvents {
  playing: () => void
  /** It goes on as soon as more of the sound is here. */
  waiting: () => void
  paused: () => void
  ended: () => void
  /** The browser plays nothing before the learner has touched the page. */
  blocked: () => void
  time: (seconds: number, length: number) => void
  failed: (reason: 'network' | 'file') => void
  /** The lock screen or a headset asks to go on. */
  resume: () => void
  /** The lock screen or a headset asks for another track. */
  skip: (direction: 'previous' | 'next') => void
}

let sound: HTMLAudioElement | undefined
let heard: Partial<AudioEvents> = {}

/** Takes whoever hears what the one player of the app has to tell. */
export function hearAudio(events: Partial<AudioEvents>) {
  heard = events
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
  // an end comes with a pause of its own, and the learner may have gone on already
  audio.onpause = () => {
    if (audio.ended || !audio.paused)
      return
    tellPhone('paused')
    heard.paused?.()
  }
  // in the background the next track has to begin at once, before the phone puts the app to sleep
  audio.onended = () => {
    heard.ended?.()
    if (audio.ended)
      tellPhone('paused')
  }
  audio.ondurationchange = audio.ontimeupdate = () => heard.time?.(audio.currentTime, length())
  // what was left in its last second begins again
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

/** Puts another track in and plays it. */
export function loadAudio({ title, singer, coverImgUrl, src }: Track, startAt = 0) {
  const audio = player()
  audio.src = src
  if (startAt > 0)
    audio.currentTime = startAt
  onPhone(MediaSession.setMetadata({ title, artist: singer, artwork: coverImgUrl ? [{ src: new URL(coverImgUrl, location.href).href }] : [] }))
  return playAudio()
}

export async function playAudio() {
  try {
    await player().play()
  }
  catch (error) {
    // a newer track or a pause came first, or an error has been told already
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
  // a new source starts with the default
  audio.defaultPlaybackRate = audio.playbackRate = rate
  tellPhone(audio.paused ? 'paused' : 'playing')
}

function tellPhone(playbackState: 'playing' | 'paused') {
  onPhone(MediaSession.setPlaybackState({ playbackState }))
  if (length())
    onPhone(MediaSession.setPositionState({ duration: length(), position: Math.min(sound!.currentTime, length()), playbackRate: sound!.playbackRate }))
}

/** The lock screen is a convenience: where there is none, the sound goes on. */
function onPhone(call: Promise<void>) {
  call.catch(() => {})
}
