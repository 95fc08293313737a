import type { EndTask } from '@/store/learning/camp-task'

export type StudyTab = '目录' | '音频' | '课件' | '作业' | '互动'

/** What differs between the pages on which lessons are studied. */
export interface StudyProfile {
  /** In the order in which they stand. Those of audio and homework come where there is any. */
  tabs: readonly StudyTab[]
  /** Lessons of the private school, which sound on below other pages and are not collected. */
  isSishu?: boolean
  /** A single lesson, studied for a task: nothing leads away from it. */
  isTask?: boolean
  /** Lessons can be downloaded. */
  hasDownload?: boolean
  /** The next video waits until the server knows that this one is over. */
  isOneByOne?: boolean
  /** Ends the task that a video was for. */
  taskEnd4Course: EndTask
}
