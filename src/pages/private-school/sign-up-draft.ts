import type { Id } from '@/common/contents'
import { useDraft } from '@/common/draft'

const fields = ['name', 'phone', 'remark', 'notice'] as const

/** What the learner has filled in to take part in an activity. `notice` is the text that they have agreed to. */
export function useSignUpDraft(activityId: Id) {
  return Object.fromEntries(fields.map(field => [field, useDraft(`activity-${activityId}-${field}`, { isPersonal: true })])) as Record<typeof fields[number], ReturnType<typeof useDraft>>
}

/** Forgets what was sent. */
export function clearSignUpDraft(activityId: Id) {
  Object.values(useSignUpDraft(activityId)).forEach(field => (field.value = ''))
}
