import type { Course } from './courses.ts'
import type { Learner } from './server.ts'
import type { Item } from './study.ts'
import { previewsOf } from './activities.ts'
import { camps } from './camps/camps.ts'
import { membershipOf } from './camps/learners.ts'
import { periodsOf, tasksOf } from './camps/periods.ts'
import { saleOf } from './orders.ts'
import { isClassOf } from './school-places.ts'
import { Refusal } from './server.ts'

/** The whole course is free, or the learner has it. */
const hasAll = (course: Course, learner: Learner) => !course.price || saleOf(course, learner).courseRightSource || previewsOf(learner).includes(course.id)

/** What the learner's camps and classes study of the course. */
function setFor(learner: Learner, course: Course) {
  return camps.filter(camp => camp.isSchool ? isClassOf(learner, camp.id) : membershipOf(camp, learner))
    .flatMap(periodsOf)
    .flatMap(tasksOf)
    .filter(({ courseId }) => courseId === course.id)
}

/** Whether the study page opens for the learner, though maybe not each lesson on it. */
export const isAdmitted = (course: Course, learner: Learner) => Boolean(hasAll(course, learner) || setFor(learner, course).length)

/** A lesson can be on trial, too, or belong to a camp. */
export function isAdmittedTo(items: Pick<Item, 'id' | 'isFree'>[], course: Course, learner: Learner) {
  return Boolean(hasAll(course, learner))
    || items.some(({ isFree }) => isFree)
    || setFor(learner, course).some(({ conId }) => items.some(({ id }) => id === conId))
}

/** Sends to the sales page whoever may not study this: the course, or these of its lessons. */
export function admit(course: Course, learner: Learner, items?: Pick<Item, 'id' | 'isFree'>[]) {
  if (!(items ? isAdmittedTo(items, course, learner) : isAdmitted(course, learner)))
    throw new Refusal(551, '这门课还没有购买', { courseId: course.id })
}
