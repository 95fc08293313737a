import type { PlayInfo, State } from '.'
import type { Id } from '@/common/contents'
import { aes_encrypt } from '@/common/cipher'
import { isSame } from '@/common/contents'
import { formatQuery } from '@/platform/links'
import { store } from '.'
import { timeText } from './sleep-timer'

/** Where the audio list comes from: this decides the page that it leads back to, and the records that it leaves. */
export interface ListOrigin {
  /** 0 an album, 1 a course, 2 a free trial, 3 downloads of an earlier version. */
  audioType: 0 | 1 | 2 | 3
  /** 1 when an album was opened from the downloads. */
  isPlayDown?: Id
  prAudioId?: Id
  courseId?: Id
  materialId?: Id
  conId?: Id
  conType?: Id
  unionId?: Id
  downType?: Id
  videoAudioId?: Id
}

function playPage({ audioType, ...ids }: { audioType: number, [id: string]: any }) {
  const { audioId, title, prAudioId, isPlayDown, courseId, materialId, conId, conType, videoAudioId, unionId, type } = ids
  const pages = [
    ['/pages/find/audio-detail', { audioId, title, prAudioId, isPlayDown, isShare: 0 }],
    ['/pages/listening/curriculum/curriulum-detail', { courseId, materialId, title, isPlay: 1 }],
    ['/pages/play/audio/audio', { conId, conType, courseId, title }],
    ['/pages/my/download/curriculum/audio', { title, videoAudioId, unionId, courseId, type }],
  ] as const
  const page = pages[audioType]
  return page ? page[0] + formatQuery(page[1]) : store.audioPlayHref
}

/** Tells the now-playing bar which page it opens. Identifiers come as they are to stand in its address. */
export function vueCutAudio(playing: Parameters<typeof playPage>[0]) {
  store.audioPlayHref = playPage(playing)
}

/** What the players show and play. */
export function toTrack(track: Pick<PlayInfo, 'title' | 'singer' | 'coverImgUrl' | 'id' | 'duration' | 'url'>): PlayInfo {
  // what may not be tried has no address
  return { ...track, url: track.url ?? '', current: timeText(0), current_value: 0, duration_value: 0 }
}

/** What changes in the store when another track takes its turn. */
type Turn = Partial<State> & { audio: PlayInfo }

/** The next track, or the one before, of the list that plays on when its page is gone; nothing at its end. */
export function nextTrack(step: 1 | -1): Turn | undefined {
  if (store.vuex_auditionType === 0)
    return nextLesson(step)
  if (store.vuex_auditionType === 1)
    return nextAudition(step)
  return store.vuex_auditionType === 9 ? fromList(besideInList(step)) : undefined
}

function nextLesson(step: number): Turn | undefined {
  const list = store.courseAudioList
  const { audioCourseIndex } = store.playObj
  if (!list[audioCourseIndex])
    return undefined
  const index = (audioCourseIndex + step + list.length) % list.length
  const { materialId, albumid, audioid, title, playProgress, anchor, logo, duration, aliUrl } = list[index]!
  return {
    playObj: { ...store.playObj, conType: Number(albumid) ? 6 : 5, materialId, albumId: albumid, id: audioid, title, durationTotal: 0, playProgress, playTime: 0, audioCourseIndex: index },
    audio: toTrack({ title, singer: anchor, coverImgUrl: logo, id: audioid, duration, url: aliUrl }),
  }
}

function nextAudition(step: number): Turn | undefined {
  const index = store.auditionItem.index + step
  const item = store.vuex_auditionList[index]
  if (![5, 6].includes(Number(item?.conType)))
    return undefined
  return toAudition(item, index, store.auditionItem.courseId)
}

/** An audio that can be tried before its course is bought, as the store plays it. */
export function toAudition(item: Record<string, any>, index: number, courseId: Id) {
  const { title, anchor, logo, audioid, id, durationTime, url } = item
  return {
    auditionItem: { ...item, index, courseId },
    audio: toTrack({ title, singer: anchor, coverImgUrl: logo, id: audioid ?? id, duration: durationTime, url }),
  }
}

/** The place in the audio list after what plays, or before it; the list goes round. */
export function besideInList(step: 1 | -1): number {
  const { length } = store.vuex_audioList
  const current = Math.max(0, store.vuex_audioList.findIndex(({ audioId }) => isSame(audioId, store.playinfo.id)))
  return (current + step + length) % length
}

/** An entry of the audio list, as the players take it. */
export function listTrack({ audioId, title, anchor, photo, logo, duration, aliUrl }: Record<string, any>) {
  return toTrack({ title, singer: anchor, coverImgUrl: photo || logo, id: audioId, duration, url: aliUrl })
}

const toLink = (id: Id | undefined) => id === undefined ? id : aes_encrypt(id)

export function fromList(index: number, from: ListOrigin = store.audioOrigin): Turn | undefined {
  const item = store.vuex_audioList[index]
  if (!item)
    return undefined
  const { audioId, title } = item
  const origin: ListOrigin = { ...from, materialId: item.materialId ?? from.materialId }
  const { courseId, materialId, conId, downType } = origin
  const ids = origin.audioType === 3 ? { type: downType } : { audioId: toLink(audioId), courseId: toLink(courseId), materialId: toLink(materialId), conId: toLink(conId) }
  return {
    ...ofList(origin, audioId),
    audio: listTrack(item),
    audioPlayHref: playPage({ ...origin, title, ...ids }),
  }
}

function ofList(audioOrigin: ListOrigin, id: Id): Partial<State> {
  const { audioType, courseId, materialId, conType } = audioOrigin
  return {
    audioOrigin,
    vuex_auditionType: 9,
    isNvueAudio: false,
    isSishu: false,
    // a lesson heard from a course's list is reported like one of the study page
    ...audioType === 1 && { playObj: { courseId, materialId, conType, id, playTime: 0, isAudioListPlay: false, audioCourseIndex: 0 } },
  }
}

/** The store's `audio`, which is about to play, stands in a page's audio list. */
export function takeList(origin: ListOrigin) {
  Object.assign(store, ofList(origin, store.audio?.id ?? ''))
}
