import type { Ref } from 'vue'
import type { CourseSaleInfo } from './course-sale'
import type { Id } from '@/common/contents'
import type { PageQuery } from '@/platform/pages'
import type { Direction } from '@/store/playback/audio'
import type { Origin } from '@/store/playback/queue'
import { tryOnScopeDispose } from '@vueuse/core'
import { ref, shallowRef, watch } from 'vue'
import { isSame, kindOf } from '@/common/contents'
import { askForView } from '@/common/http.interceptor'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { setStorage } from '@/platform/storage'
import { store } from '@/store'
import { courseContentViewAdd } from '@/store/learning/content-view'
import { play, stop } from '@/store/playback/queue'

/** A lesson that can be tried before the course is bought. */
export interface TrialItem {
  id: Id
  /** The lesson's id in the course's contents. */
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

/** The page was opened for a free article. It shows what can be tried, and plays nothing. */
export const isForReading = ({ isAudition, conType }: PageQuery) => Boolean(isAudition && conType && kindOf(conType) === 'article')

/** The item that a page was opened to play, if any: a video or, where `conType` says so, an audio by its content's id, or an audio by its own. */
export function wantedTrial(items: TrialItem[], query: PageQuery) {
  const { isAudition, isPlay, videoId, conType } = query
  if ((!isAudition && !isPlay) || isForReading(query))
    return undefined
  const isOfKind = !isAudition || (conType && kindOf(conType) === 'audio') ? isAudio : isVideo
  return items.filter(item => isOfKind(item) && isSame(isAudition ? item.conId : item.id, videoId)).at(-1) ?? items[0]
}

/** The item that follows: 0 goes back, 1 forward and round, 3 forward as far as there are any. */
export function turnTrial(items: TrialItem[], playing: TrialItem, direction: Direction) {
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

  const origin: Origin = { kind: 'trial', follow: preOrNext }
  tryOnScopeDispose(() => delete origin.follow)

  /** Loads the free lessons, and gives the one to play at once: the page was opened for it, or it sounds already. */
  async function freeMaterialsV2() {
    const { courseId } = course.value!
    isFailed.value = false
    const items = await askForView(() => server.freeMaterialsV2({ token: store.token, courseId, pageSize: 999 })).then(reply => listOf(reply?.records), () => undefined)
    isFailed.value = !items
    if (!items)
      return undefined
    // keep the open record of a lesson that is still playing
    if (store.paused)
      setStorage('courseMaterialRecordId', null)
    auditionList.value = items
    return wantedTrial(items, query) ?? items.find(item => !store.paused && isLoaded(item))
  }

  /** Whether the item is in the app's audio player. */
  function isLoaded({ id }: TrialItem) {
    const { auditionItem, audioOrigin } = store
    return audioOrigin.kind === 'trial' && isSame(auditionItem.courseId, course.value!.courseId) && isSame(auditionItem.id, id)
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
    const tracks = auditionList.value!
    if (isAudio(item))
      play({ tracks, index: tracks.indexOf(item), origin: Object.assign(origin, { courseId: course.value!.courseId }) })
    else
      stop()
    playing.value = item
  }

  function preOrNext(direction: Direction) {
    const next = turnTrial(auditionList.value!, playing.value!, direction)
    if (next)
      audition(next)
  }

  return { auditionList, isFailed, playing, isSwitch, freeMaterialsV2, audition, preOrNext }
}
