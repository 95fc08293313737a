import type { Id } from '@/common/contents'
import type { PageTarget } from '@/platform/pages'
import { writeIdentifier } from '@/common/cipher'

/** What a camp is about, and the way into it. */
export function introductionPage(trainingCampId: Id, type?: number): PageTarget {
  return { to: '/pages/training-camp/propaganda', query: { trainingCampId: writeIdentifier(trainingCampId), type } }
}

/** The camp as those see it who are in it, or were. */
export function campPage(trainingCampId: Id): PageTarget {
  return { to: '/pages/training-camp/detail', query: { trainingCampId: writeIdentifier(trainingCampId) } }
}

/** The tasks of a day or of a week. */
export function taskPage(type: number, trainingCampId: Id, trainingCampContentId: Id, isArrive: number, activityTheme?: string): PageTarget {
  return {
    to: type === 0 ? '/pages/training-camp/task' : '/pages/training-camp/week-task',
    query: { trainingCampId: writeIdentifier(trainingCampId), trainingCampContentId: writeIdentifier(trainingCampContentId), isArrive, activityTheme },
  }
}
