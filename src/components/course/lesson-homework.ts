import type { Id } from '@/common/contents'
import { computed, ref, shallowRef, watch } from 'vue'
import { server } from '@/common/server'
import { onShow } from '@/platform/pages'
import { store } from '@/store'

/** A test on another site. */
export interface Evaluation {
  name?: string
  submitNum: number
  /** The best score so far. */
  totalvalue: number
  activityUrl: string
}

export interface Question { ask?: string | null, answer?: string | null }

/** Line ends of other systems, which editors leave in their texts. */
const plain = (html?: string | null) => html?.replaceAll('\r', '') ?? ''

/** What a lesson asks of the learner: a question, and sometimes a test. */
export function useLessonHomework(materialId: () => Id | undefined) {
  const question = shallowRef<{ ask: string, answer: string }>()
  const evaluation = shallowRef<Evaluation | null>()
  /** As it was with the last lesson, until it is known of this one. */
  const hasHomework = ref(false)

  const lesson = () => ({ token: store.token, materialId: materialId() })

  async function getAskAndAnswer4App() {
    const asked = materialId()
    if (asked === undefined)
      return
    const reply = await server.getAskAndAnswer4App(lesson(), { isDirect: true, says: 'needed' }).catch(() => undefined)
    if (asked !== materialId())
      return
    question.value = reply && { ask: plain(reply.ask), answer: plain(reply.answer) }
    hasHomework.value = Boolean(question.value?.ask)
    if (reply)
      await homeworkEvaluation()
  }

  async function homeworkEvaluation() {
    const asked = materialId()
    const reply = await server.homeworkEvaluation(lesson(), { isDirect: true, says: 'needed' }).catch(() => undefined)
    if (asked !== materialId() || reply === undefined)
      return
    evaluation.value = reply
    hasHomework.value = Boolean(question.value?.ask || reply?.name)
  }

  watch(materialId, () => {
    question.value = evaluation.value = undefined
    getAskAndAnswer4App()
  })
  // the test may have been taken meanwhile
  onShow(() => question.value ? homeworkEvaluation() : getAskAndAnswer4App())

  return { ask: computed(() => question.value?.ask), answer: computed(() => question.value?.answer ?? ''), evaluation, hasHomework }
}
