import { promiseTimeout, useDocumentVisibility } from '@vueuse/core'
import { watch } from 'vue'
import { findItem, isSame, kindOf, progressOf } from '@/common/contents'
import { server } from '@/common/server'
import { store } from '@/store'
import { findElsewhere, toldPlaces } from '@/store/learning/elsewhere'
import { isSameLesson, knownProgress, latestProgress, progressReport, unsentProgress } from '@/store/learning/records'
import { sendUnsentProgress } from '@/store/learning/reports'
import { moveTo } from './audio'
import { isCounted } from './listening-record'

// Learners go on with a lesson on another phone while it rests on this one.

/** Moves the lesson that rests to where the learner has got to elsewhere, unless they touch it before the server has answered. */
export async function catchUp() {
  const { audioOrigin, playObj, token } = store
  const { courseId, materialId, id } = playObj
  const move = kindOf(playObj.conType) === 'video' ? audioOrigin.moveFilm : isCounted() && moveTo
  const own = progressReport(playObj, knownProgress(playObj))
  // what the server has not heard of counts all the same
  if (!move || !token || !store.paused || unsentProgress().some(report => isSameLesson(report, own)))
    return
  const latest = latestProgress.value
  const asked = server.getUserCourseInfo4AppV3({ courseId, materialId, token }, { says: 'nothing' }).catch(() => null)
  const contents = await Promise.race([asked, promiseTimeout(2000).then(() => null)])
  if (!contents || !store.paused || store.playObj !== playObj || store.audioOrigin !== audioOrigin || latestProgress.value !== latest)
    return
  audioOrigin.learnPlaces?.(materialId, contents)
  const places = toldPlaces([own]).filter(({ conId }) => isSame(conId, id))
  const lesson = findElsewhere(places, [{ materialId, title: '', conType: playObj.conType, userCourseInfoVo: contents }])
  const item = lesson && findItem(lesson, id)
  if (!item?.playProgressEntity)
    return
  const duration = Number(item.playProgressEntity.duration)
  // what was finished there stays so
  playObj.playProgress = progressOf(item)
  latestProgress.value = { ...own, playProcess: progressOf(item), duration }
  move(duration)
}

/** What this phone could not tell before goes first, unless it cannot know whether the learner has gone on elsewhere since. */
async function comeBack() {
  if (unsentProgress().every(report => toldPlaces([report]).length))
    await sendUnsentProgress()
  catchUp()
}

const visibility = useDocumentVisibility()
let leftAt = 0
watch(visibility, () => visibility.value === 'hidden' && (leftAt = Date.now()))
// the network may return after the learner, and nobody gets far on another phone in a few seconds
watch(() => visibility.value === 'visible' && store.isNetwork, isBack => isBack && Date.now() - leftAt > 5000 && comeBack())
