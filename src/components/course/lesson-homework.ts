import type { Id } from '@/common/contents'
import { computed, ref, shallowRef, watch } from 'vue'
import { server } from '@/common/server'
import { onShow } from '@/platform/pages'
import { store } from '@/store'

/** A test on another site. */
export interface Evaluation {
  name?: string
  submitNum: number
  /** The best score the learner has reached. */
  totalvalue: number
  activityUrl: string
}

export interface Question { ask?: string | null, answer?: string | null }

/** Replaces Windows line ends, which occur in the editors' texts. */
const plain = (html?: string | null) => html?.replaceAll('\r', '') ?? ''

/** A lesson's homework question, and its test if it has one. */
export function useLessonHomework(materialId: () => Id | undefined) {
  const question = shallowRef<{ ask: string, answer: string }>()
  const evaluation = shallowRef<Evaluation | null>()
  /** Keeps the value of the previous lesson until this lesson's has been loaded. */
  const hasHomework = ref(false)

  const lesson = () => ({ token: store.token, materialId: materialId() })

  async function getAskAndAnswer4App() {
    const asked = materialId()
    if (asked === undefined)
      return
    const reply = store.token ? await server.getAskAndAnswer4App(lesson(), { says: 'needed' }).catch(() => undefined) : undefined
    if (asked !== materialId())
      return
    question.value = reply && { ask: plain(reply.ask), answer: plain(reply.answer) }
    hasHomework.value = Boolean(question.value?.ask)
    if (reply)
      await homeworkEvaluation()
  }

  async function homeworkEvaluation() {
    const asked = materialId()
    const reply = await server.homeworkEvaluation(lesson(), { says: 'needed' }).catch(() => undefined)
    if (asked !== materialId() || reply === undefined)
      return
    evaluation.value = reply
    hasHomework.value = Boolean(question.value?.ask || reply?.name)
  }

  watch(materialId, () => {
    question.value = evaluation.value = undefined
    getAskAndAnswer4App()
  })
  // the learner may have taken the test on the page above; who would not sign in there is left in peace
  onShow(() => store.token && (question.value ? homeworkEvaluation() : getAskAndAnswer4App()))

  return { ask: computed(() => question.value?.ask), answer: computed(() => question.value?.answer ?? ''), evaluation, hasHomework }
}
