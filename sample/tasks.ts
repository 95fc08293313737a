import type { Endpoints } from './server.ts'

/** The task of a cohort counts as done. */
const done = () => true

export default {
  '/api/trainingCamp/taskEnd4Course': done,
  '/api/trainingCamp/taskEnd4CourseWeek': done,
  '/api/privateSchool/taskEnd4CoursePS': done,
} satisfies Endpoints
