import type { Id } from '@/common/contents'

export const status = { waiting: 0, running: 1, failed: 3, paused: 4, finished: 6 } as const
type Status = typeof status[keyof typeof status]

/** 0 an audio, 1 a film. */
export type Kind = 0 | 1

/** A lesson that a learner has downloaded or wants to: a row of the table `downInfo`. */
export interface DownInfo {
  /** The table gives it. */
  id: number
  /** An album's audio has "audio" and the album's id here. */
  courseId: string
  courseTitle: string
  unionId: string
  videoAudioId: string
  type: Kind
  status: Status
  title: string
  /** An audio's address, a film's id at the video service. Rows with the same one share the file. */
  url: string
  /** What earlier versions called the file. */
  name: string
  duration: string
  durationTime: string
  photo: string
  /** The learner whose download it is. */
  userId: string
  /** 0 to 100. */
  percent: number
  titlePhoto: string
  endTime: string
  isDown: 0 | 1
  materialId: string
  /** 1 when it was taken over from the oldest list of downloads. */
  isOld: 0 | 1
  /** Why it has failed in this run. The table does not keep it. */
  reason?: string
}

/** What a picker knows of a lesson. Where it stands and whose it is, the queue knows. */
export type NewDownload = { type: Kind } & Partial<Record<Exclude<keyof DownInfo, 'id' | 'reason' | 'type' | 'status' | 'percent' | 'isDown' | 'userId'>, Id | null>>

/** All rows of a course or album that are finished, or all that are not. */
export interface CourseDownloads {
  courseId: string
  courseTitle: string
  titlePhoto: string
  isDown: 0 | 1
  total: number
  /** The sum of the rows' `percent`. */
  percentTotal: number
}

/** Where a file stands on this phone, for all rows that share it. */
export interface DownFile {
  url: string
  type: Kind
  path: string
  /** What the server called this state of the file. A part of another state cannot be continued. */
  version: string
  isWhole: 0 | 1
}
