import type { CourseContentItem, CourseMaterial, Id, LessonContents } from '@/common/contents'
import type { PageReply } from '@/common/reply'

/** A lesson as the pages know it that offer it for download. */
export interface CourseLesson extends CourseContentItem {
  /** 0 an audio; all others are films. */
  type: Id
  audioid?: Id
  albumid?: Id
  unionid?: Id
  durationTime?: Id
}

interface Contents extends Omit<LessonContents, 'courseArticle' | 'courseArticles'> {
  courseName: string
  titlePhoto: string
  endTime: string | null
}

/** A lesson as the older pages know it that offer it for download. */
interface OldLesson {
  title: string
  /** An audio's address, or a film's name at the video service. */
  url: string
  duration?: string
  logo?: string
  /** In bytes. */
  fileSize?: number
  countView?: Id
  publishTime?: string
}
export interface OldAudio extends OldLesson { audioId: Id, albumId?: Id }
export interface OldFilm extends OldLesson { videoId: Id, unionId?: Id }

/** A part of a long list, such as "1-50". */
export interface Range { pageNo: number, selectedDisplay: string }

interface OfCourse { courseId: string, token: string }
interface OldPage extends OfCourse { pageNo: number, pageSize: number }
interface Chosen { conId: Id, downloadId?: Id }

declare module '@/common/server' {
  interface Operations {
    getCourseContents4Download: [OfCourse, CourseMaterial[] | null]
    getUserCourseInfo4Download: [OfCourse & { materialId: Id }, Contents | null]

    // the older pages
    lecturesGetDownloadSelectedList: [OfCourse & { selectedSize: number, selectedType: number }, Range[] | null]
    courseAudiosDownload: [OldPage, PageReply<OldAudio>]
    courseVideosDownload: [OldPage, PageReply<OldFilm>]
    /** Counts what is chosen, and gives each an id. */
    downloadRecord: [{ type: number, downloadRecordList: Chosen[] }, { downloadRecordList: Chosen[] | null } | null]
  }
}
