import type { PlayInfo } from '.'
import { aes_encrypt } from '@/common/cipher'
import { formatQuery } from '@/platform/links'
import { store } from '.'

/** What the now-playing bar opens, by the kind of audio: 0 an album, 1 a course, 2 a free trial, 3 a download. */
export function vueCutAudio({ audioType, ...ids }: { audioType: number, [id: string]: any }) {
  const { audioId, title, prAudioId, isPlayDown, courseId, materialId, conId, conType, videoAudioId, unionId, type } = ids
  const pages = [
    ['/pages/find/audio-detail', { audioId, title, prAudioId, isPlayDown, isShare: 0 }],
    ['/pages/listening/curriculum/curriulum-detail', { courseId, materialId, title, isPlay: 1 }],
    ['/pages/play/audio/audio', { conId, conType, courseId, title }],
    ['/pages/my/download/curriculum/audio', { title, videoAudioId, unionId, courseId, type }],
  ] as const
  const page = pages[audioType]
  if (page)
    store.audioPlayHref = page[0] + formatQuery(page[1])
}

type Chosen = Pick<PlayInfo, 'title' | 'singer' | 'coverImgUrl' | 'id' | 'duration' | 'url'>

/** Makes this what the players show and play. */
export function chooseTrack(track: Chosen) {
  store.audio = { ...track, current: '00:00:00', current_value: 0, duration_value: 100 }
  store.playinfo = { ...store.audio }
}

const isAudio = (item: { conType?: number | string }) => [5, 6].includes(Number(item.conType))

/** Turns to the next track, or the one before, of the list that plays on when its page is gone. False at its end. */
export function turnTrack(step: 1 | -1): boolean {
  if (store.vuex_auditionType === 0)
    return turnLesson(step)
  if (store.vuex_auditionType === 1)
    return turnAudition(step)
  return store.vuex_auditionType === 9 && turnAlbum(step)
}

function turnLesson(step: number) {
  const list = store.courseAudioList
  const { audioCourseIndex } = store.playObj
  if (!list[audioCourseIndex])
    return false
  const index = (audioCourseIndex + step + list.length) % list.length
  const item = list[index]!
  const { materialId, albumid, audioid, title, playProgress, anchor, logo, duration, aliUrl } = item
  store.playObj = {
    ...store.playObj,
    conType: Number(albumid) ? 6 : 5,
    materialId,
    albumId: albumid,
    id: audioid,
    title,
    durationTotal: 0,
    playProgress,
    playTime: 0,
    audioCourseIndex: index,
  }
  chooseTrack({ title, singer: anchor, coverImgUrl: logo, id: audioid, duration, url: aliUrl })
  return true
}

function turnAudition(step: number) {
  const index = store.auditionItem.index + step
  const item = store.vuex_auditionList[index]
  if (!item || !isAudio(item))
    return false
  const { title, anchor, logo, audioid, id, durationTime, url } = item
  store.auditionItem = { ...item, index, courseId: store.auditionItem.courseId }
  chooseTrack({ title, singer: anchor, coverImgUrl: logo, id: audioid ?? id, duration: durationTime, url })
  return true
}

function turnAlbum(step: number) {
  const list = store.vuex_audioList
  const current = Math.max(0, list.findIndex(({ audioId }) => String(audioId) === String(store.playinfo.id)))
  const item = list[(current + step + list.length) % list.length]
  if (!item)
    return false
  const { audioId, title, anchor, photo, logo, duration, aliUrl } = item
  vueCutAudio({ audioType: 0, audioId: aes_encrypt(audioId), title, prAudioId: store.vuex_prAudioId, isPlayDown: 0 })
  chooseTrack({ title, singer: anchor, coverImgUrl: photo || logo, id: audioId, duration, url: aliUrl })
  return true
}
