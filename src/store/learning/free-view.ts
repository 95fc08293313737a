import type { Id } from '@/common/contents'
import { server } from '@/common/server'
import { learner } from './records'

interface TriedLesson { courseId?: Id, materialId?: Id, conId?: Id, conType?: Id }

const post = (record: object) => server.courseFreeViewRecord({ ...record }, { says: 'nothing' }).catch(() => undefined)

/** The record that is open. Each step waits for the one before, even if that is still on its way. */
let record = Promise.resolve<{ id: Id, conId?: Id } | undefined>(undefined)

/** Reports what is tried of a course before it is bought, in one record for each lesson. */
export function openFreeView(lesson: TriedLesson) {
  const { conId } = lesson
  // somebody else may have signed in when its turn comes
  const tried = { ...lesson, ...learner() }
  record = record.then(async (last) => {
    if (last && last.conId === conId)
      return last
    if (last)
      await post({ id: last.id })
    const opened = await post(tried)
    return opened ? { id: opened.id, conId } : undefined
  })
}

/** Closes the record of this lesson; another that has been opened since stays. */
export function closeFreeView(conId?: Id) {
  record = record.then(async (last) => {
    if (!last || last.conId !== conId)
      return last
    await post({ id: last.id })
    return undefined
  })
}
