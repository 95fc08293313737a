import { hearAudio, loadAudio, pauseAudio, playAudio, seekAudio, setAudioRate } from '@/platform/audio'
import { toast } from '@/platform/dialogs'
import { getNetworkState } from '@/platform/network'
import { flushStorage, getStorage, setStorage, setStorageSoon } from '@/platform/storage'
import { store } from '.'
import { CLEARPLAYREADDATETIME, playReadTime } from './coins'
import { heedNetwork } from './launch'
import { courseMaterialRecord, RecordType } from './learning'
import { turnTrack } from './next-track'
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

let source = ''
let isRetried = false
/** The player tells of every restart, after a seek for instance; only a change is reported. */
let isSounding = false

/** Plays the store's `audio` from this address; `playTime` is where it starts, in seconds. */
export function AUDIO_INFO({ playUrl, playTime = 0 }: Source) {
  clearTimeout(store.vuexplayingTimer ?? undefined)
  isRetried = false
  load(playUrl, playTime)
}

function load(playUrl: string, playTime: number) {
  const { title = '', singer = '', coverImgUrl = '' } = store.audio ?? {}
  source = playUrl
  isSounding = false
  loadAudio({ title, singer, coverImgUrl, src: playUrl }, playTime)
}

/** Goes on with what is loaded, or loads it. */
export function AUDIO_PLAY({ playUrl, playTime }: Source) {
  if (source === playUrl)
    playAudio()
  else
    AUDIO_INFO({ playUrl, playTime })
}

export function AUDIO_STOP() {
  clearTimeout(store.vuexplayingTimer ?? undefined)
  pauseAudio()
}

export function AUDIO_SEEKTO(seconds: number) {
  seekAudio(seconds)
}

/** Applies `beisuNumber`; while nothing plays, it waits for the next play. */
export function AUDIO_RATE() {
  setAudioRate(store.beisuNumber)
}

function report(type: 0 | 1 | 2 | 3, more: { isOver?: boolean, courseMaterialRecordId?: string | number | null } = {}) {
  if (store.vuex_auditionType === 0)
    courseMaterialRecord({ type, ...more, playObj: { ...store.playObj }, playinfo: { ...store.playinfo } })
}

/** Closes the open listening record of a course lesson. One played to its end counts even without a record. */
export function closeListeningRecord(isOver = false) {
  const courseMaterialRecordId = getStorage('courseMaterialRecordId')
  if (store.vuex_auditionType !== 0 || !(courseMaterialRecordId || isOver))
    return
  setStorage('courseMaterialRecordId', null)
  report(RecordType.end, { isOver, courseMaterialRecordId })
}

hearAudio({
  async playing() {
    store.paused = false
    if (isSounding)
      return
    isSounding = true
    report(getStorage('courseMaterialRecordId') ? RecordType.resume : RecordType.start)
    if (store.isNvueAudio)
      playReadTime()
    heedNetwork(await getNetworkState())
  },

  paused() {
    if (isSounding)
      report(RecordType.pause)
    isSounding = false
    store.paused = true
    CLEARPLAYREADDATETIME()
    flushStorage()
  },

  blocked() {
    store.paused = true
  },

  time(seconds, length) {
    Object.assign(store.playinfo, { current_value: seconds, duration_value: length || store.playinfo.duration_value, current: timeText(seconds) })
    const entry = store.broadcastHistoryList[store.vuex_playIndex]
    if (entry) {
      entry.playinfo = { ...store.playinfo }
      setStorageSoon('broadcastHistoryList', store.broadcastHistoryList)
    }
    if (takeSleep())
      pauseAudio()
  },

  ended() {
    isSounding = false
    closeListeningRecord(true)
    CLEARPLAYREADDATETIME()
    store.paused = true
    Object.assign(store.playinfo, { current_value: 0, current: timeText(0) })
    flushStorage()
    // "stop after this track" holds until another row is chosen
    if (store.timestampData.index === 1)
      return
    clearTimeout(store.vuexplayingTimer ?? undefined)
    store.vuexplayingTimer = setTimeout(playOn, 1000)
  },

  skip: direction => owner ? owner.preOrNext(direction === 'next' ? 1 : 0) : turn(direction === 'next' ? 1 : -1),

  failed(reason) {
    if (!isRetried) {
      isRetried = true
      return load(source, store.playinfo.current_value)
    }
    isSounding = false
    store.paused = true
    CLEARPLAYREADDATETIME()
    toast(store.vuex_auditionType === 3 ? '音频文件损坏，请重新下载' : reason === 'network' ? '当前网络状况复杂或者音频文件错误' : '音频播放错误')
  },
})

function playOn() {
  if (store.playType === 1)
    AUDIO_INFO({ playUrl: source })
  else if (owner)
    owner.ended()
  else
    turn(1)
}

function turn(step: 1 | -1) {
  closeListeningRecord()
  if (turnTrack(step))
    AUDIO_INFO({ playUrl: store.audio!.url })
}
