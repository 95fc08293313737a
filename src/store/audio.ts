import type { PlayInfo } from '.'
import type { ListOrigin } from './next-track'
import { ref } from 'vue'
import { isSame } from '@/common/contents'
import { hearAudio, loadAudio, pauseAudio, playAudio, seekAudio, setAudioRate } from '@/platform/audio'
import { toast } from '@/platform/dialogs'
import { getNetworkState } from '@/platform/network'
import { flushStorage, getStorage, setStorage, setStorageSoon } from '@/platform/storage'
import { store } from '.'
import { CLEARPLAYREADDATETIME, playReadTime } from './coins'
import { closeFreeView, openFreeView } from './free-view'
import { heedNetwork } from './launch'
import { courseMaterialRecord, keepAudioProgress, RecordType } from './learning'
import { fromList, nextTrack } from './next-track'
import { takeSleep, timeText } from './sleep-timer'

/** A page's player decides what follows a track; when its page is gone, the store does. */
export interface PlaybackOwner {
  /** The learner asked for the track before or after, on the lock screen for instance. */
  preOrNext: (direction: 0 | 1) => void
  /** A track played to its end and another may follow. */
  ended: () => void
}

let owner: PlaybackOwner | undefined

export function ownPlayback(player: PlaybackOwner) {
  owner = player
}

export function leavePlayback(player: PlaybackOwner) {
  if (owner === player)
    owner = undefined
}

interface Source { playUrl: string, playTime?: number }

/** The address of what is loaded, if it can be played. */
let source: string | undefined
let isRetried = false
/** The player tells of every restart, after a seek for instance; only a change is reported. */
let isSounding = false

/** Playing has been asked for, and the sound is still on its way. */
export const isAwaited = ref(false)

/** Plays the store's `audio` from this address; `playTime` is where it starts, in seconds. */
export function AUDIO_INFO({ playUrl, playTime = 0 }: Source) {
  isRetried = isSounding = false
  load(playUrl, playTime)
}

function load(playUrl: string, playTime: number) {
  const { title = '', singer = '', coverImgUrl = '' } = store.audio ?? {}
  source = playUrl
  awaitSound()
  loadAudio({ title, singer, coverImgUrl, src: playUrl }, playTime)
}

function awaitSound() {
  store.paused = false
  isAwaited.value = true
}

/** Goes on with what is loaded, or loads it. */
export function AUDIO_PLAY({ playUrl, playTime }: Source) {
  if (source !== playUrl)
    return AUDIO_INFO({ playUrl, playTime })
  awaitSound()
  playAudio()
}

export function AUDIO_STOP() {
  pauseAudio()
  // the player's own word comes later, when something else may have begun
  rest()
}

/** Whether the player holds what is shown: a page may have put back its own track after another has played. */
const isLoaded = () => source === playUrlOf(store.playinfo)

export function AUDIO_SEEKTO(seconds: number) {
  standAt(seconds)
  // what is not loaded yet begins there
  if (isLoaded())
    seekAudio(seconds)
}

/** Applies `beisuNumber`; while nothing plays, it waits for the next play. */
export function AUDIO_RATE() {
  setAudioRate(store.beisuNumber)
}

/** Where a track is played from. */
export function playUrlOf({ url }: PlayInfo) {
  return url
}

const fileOf = ({ url }: PlayInfo) => url.split('?')[0]

/** Whether this is another track than the one in the player. Its address may only have been signed anew. */
export function isNewTrack(audio = store.audio) {
  return !audio || !isSame(audio.id, store.playinfo.id) || fileOf(audio) !== fileOf(store.playinfo)
}

/** What the play button does with the store's `audio`: a new track begins, at this second; any other pauses or goes on. */
export function operation(playTime = 0) {
  if (isNewTrack())
    return begin(playTime)
  if (!store.paused)
    return AUDIO_STOP()
  store.playinfo.url = store.audio!.url
  resume()
}

/** Goes on with what the players show. */
function resume() {
  AUDIO_PLAY({ playUrl: playUrlOf(store.playinfo), playTime: store.playinfo.current_value })
}

function begin(playTime = 0) {
  const { audio } = store
  if (!audio)
    return
  closeFreeView(store.playinfo.id)
  store.playinfo = { ...audio, current: timeText(playTime), current_value: playTime, duration_value: 0 }
  AUDIO_INFO({ playUrl: playUrlOf(audio), playTime })
}

function turn(next: ReturnType<typeof nextTrack>) {
  if (!next)
    return
  closeListeningRecord()
  Object.assign(store, next)
  begin()
}

/** Plays an entry of the audio list; the one in the player goes on. */
export function playFromList(index: number, from?: ListOrigin) {
  const next = fromList(index, from)
  if (!next)
    return
  if (isNewTrack(next.audio))
    turn(next)
  else if (store.paused)
    operation()
}

export const playsFromList = (audioType: ListOrigin['audioType']) => store.vuex_auditionType === 9 && store.audioOrigin.audioType === audioType
const isLesson = () => store.vuex_auditionType === 0 || playsFromList(1)
const isDownload = () => store.vuex_auditionType === 3 || playsFromList(3) || (playsFromList(0) && Number(store.audioOrigin.isPlayDown) === 1)

function report(type: 0 | 1 | 2 | 3, more: { isOver?: boolean, courseMaterialRecordId?: string | number | null } = {}) {
  if (isLesson())
    courseMaterialRecord({ type, ...more, playObj: { ...store.playObj }, playinfo: { ...store.playinfo } })
}

/** Closes the open listening record. A course lesson played to its end counts even without one. */
export function closeListeningRecord(isOver = false) {
  closeFreeView(store.playinfo.id)
  const courseMaterialRecordId = getStorage('courseMaterialRecordId')
  if (!isLesson() || !(courseMaterialRecordId || isOver))
    return
  setStorage('courseMaterialRecordId', null)
  report(RecordType.end, { isOver, courseMaterialRecordId })
}

function standAt(seconds: number, length = 0) {
  Object.assign(store.playinfo, { current_value: seconds, duration_value: length || store.playinfo.duration_value, current: timeText(seconds) })
}

/** Nothing sounds any more. */
function rest() {
  isAwaited.value = false
  if (store.paused && !isSounding)
    return
  if (isSounding) {
    report(RecordType.pause)
    // a trial has no pauses: going on is another one
    closeFreeView(store.playinfo.id)
  }
  isSounding = false
  store.paused = true
  CLEARPLAYREADDATETIME()
  flushStorage()
}

hearAudio({
  async playing() {
    isAwaited.value = false
    store.paused = false
    if (isSounding)
      return
    isSounding = true
    report(getStorage('courseMaterialRecordId') ? RecordType.resume : RecordType.start)
    if (playsFromList(2)) {
      const { courseId, materialId, conType } = store.audioOrigin
      openFreeView({ courseId, materialId, conId: store.playinfo.id, conType })
    }
    if (store.isNvueAudio)
      playReadTime()
    heedNetwork(await getNetworkState())
  },

  waiting: () => (isAwaited.value = !store.paused),
  paused: rest,
  blocked: rest,
  resume: () => store.paused && resume(),

  time(seconds, length) {
    if (isLoaded())
      standAt(seconds, length)
    if (isSounding && isLesson())
      keepAudioProgress()
    const entry = store.broadcastHistoryList[store.vuex_playIndex]
    // the entry may still be that of the course opened before
    if (entry && isSame(entry.videoId, store.playinfo.id)) {
      entry.playinfo = { ...store.playinfo }
      setStorageSoon('broadcastHistoryList', store.broadcastHistoryList)
    }
    if (takeSleep())
      AUDIO_STOP()
  },

  ended() {
    closeListeningRecord(true)
    isSounding = false
    standAt(0)
    rest()
    // "stop after this track" holds until another row is chosen
    if (store.timestampData.index === 1)
      return
    if (store.playType === 1)
      AUDIO_PLAY({ playUrl: source! })
    else if (owner)
      owner.ended()
    else
      turn(nextTrack(1))
  },

  skip: direction => owner ? owner.preOrNext(direction === 'next' ? 1 : 0) : turn(nextTrack(direction === 'next' ? 1 : -1)),

  failed(reason) {
    if (!isRetried && !store.paused) {
      isRetried = true
      return load(source!, store.playinfo.current_value)
    }
    // the next play loads it anew
    source = undefined
    if (store.paused)
      return
    rest()
    toast(isDownload() ? '音频文件损坏，请重新下载' : reason === 'network' ? '当前网络状况复杂或者音频文件错误' : '音频播放错误')
  },
})
