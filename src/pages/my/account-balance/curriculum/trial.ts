import type { Ref } from 'vue'
import type { CourseSaleInfo } from './course-sale'
import type { Id } from '@/common/contents'
import type { PageQuery } from '@/platform/pages'
import { ref, shallowRef, watch } from 'vue'
import { isSame } from '@/common/contents'
import { server } from '@/common/server'
import { setStorage } from '@/platform/storage'
import { store } from '@/store'
import { AUDIO_STOP, closeListeningRecord } from '@/store/audio'
import { courseContentViewAdd } from '@/store/content-view'
import { toAudition } from '@/store/next-track'

/** A lesson that can be tried before the course is bought. */
export interface TrialItem {
  id: Id
  /** Its id in the course's contents. */
  conId: Id
  conType: number
  materialId: Id
  title: string
  anchor: string
  logo: string
  /** The address of an audio. */
  url: string
  durationTime: string
}

export const isAudio = ({ conType }: Pick<TrialItem, 'conType'>) => [5, 6].includes(conType)
const isVideo = ({ conType }: TrialItem) => [3, 7].includes(conType)

export function stopAudio() {
  AUDIO_STOP()
  closeListeningRecord()
}

/** The item that the page's query asks to play: a video by its content id, or an audio by its own id. */
export function openingItem(items: TrialItem[], { isAudition, isPlay, videoId }: PageQuery) {
  const isWanted = isAudition
    ? (item: TrialItem) => isVideo(item) && isSame(item.conId, videoId)
    : (item: TrialItem) => isAudio(item) && isSame(item.id, videoId)
  return isAudition || isPlay ? items.filter(isWanted).at(-1) ?? items[0] : undefined
}

/** The next item to play. Direction 0 is the previous one, 1 the next one and after the last the first, 3 the next one if there is any. */
export function turnTrial(items: TrialItem[], playing: TrialItem, direction: 0 | 1 | 3) {
  const index = items.indexOf(playing)
  return direction ? items[index + 1] ?? (direction === 1 ? items[0] : undefined) : items[Math.max(0, index - 1)]
}

/** The free lessons of a course, and the one that plays. */
export function useTrial(course: Readonly<Ref<CourseSaleInfo | undefined>>, query: PageQuery) {
  const auditionList = shallowRef<TrialItem[]>()
  const playing = shallowRef<TrialItem>()
  const isFailed = ref(false)
  /** The player is unfolded. It continues playing while folded. */
  const isSwitch = ref(true)

  /** Loads the free lessons. Returns the one to play at once: the one that the page was opened for, or the one already playing. */
  async function freeMaterialsV2() {
    const { courseId } = course.value!
    isFailed.value = false
    const reply = await server.freeMaterialsV2({ token: store.token, courseId, pageSize: 999 }, { isDirect: true }).catch(() => undefined)
    isFailed.value = !reply
    if (!reply)
      return undefined
    // keep the open record of a lesson that is still playing
    if (store.paused)
      setStorage('courseMaterialRecordId', null)
    auditionList.value = reply.records
    return openingItem(reply.records, query) ?? reply.records.find(item => !store.paused && isLoaded(item))
  }

  /** Whether the item is in the app's audio player. */
  function isLoaded({ id }: TrialItem) {
    const { auditionItem, vuex_auditionType } = store
    return vuex_auditionType === 1 && isSame(auditionItem.courseId, course.value!.courseId) && isSame(auditionItem.id, id)
  }

  // another page has started playing something else
  watch(() => playing.value && isAudio(playing.value) && !isLoaded(playing.value), isGone => isGone && (playing.value = undefined))

  function audition(item: TrialItem) {
    if (!store.token)
      return store.askSignIn()
    isSwitch.value = true
    if (item === playing.value)
      return
    const { materialId, conId, conType } = item
    courseContentViewAdd({ courseId: course.value!.courseId, materialId, conId, conType })
    if (!store.paused && !isLoaded(item))
      stopAudio()
    if (isAudio(item))
      takeAudio(item)
    playing.value = item
  }

  /** Puts the item into the app's audio player, and the list into the store, so that playback continues after the page is closed. */
  function takeAudio(item: TrialItem) {
    const list = auditionList.value!
    Object.assign(store, { vuex_auditionType: 1, vuex_auditionList: list, ...toAudition(item, list.indexOf(item), course.value!.courseId) })
  }

  function preOrNext(direction: 0 | 1 | 3) {
    const next = turnTrial(auditionList.value!, playing.value!, direction)
    if (next)
      audition(next)
  }

  return { auditionList, isFailed, playing, isSwitch, freeMaterialsV2, audition, preOrNext }
}
