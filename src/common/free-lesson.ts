import type { Id } from './contents'

/** An item that can be tried before the course is bought. Only one of the three ids is set. */
export interface FreeLessonItem {
  audioid?: Id
  videoid?: Id
  articleid?: Id
  title: string
  anchor?: string
  logo?: string
  /** The length of an audio. */
  duration?: string
  /** The length of a video. */
  durationS?: string
  aliUrl?: string
  aliVid?: string
  isfree?: number
}

export interface FreeLessonContents {
  conType: number
  chapterMap?: { chapterName: string, dataList: FreeLessonItem[] }[] | null
  courseArticle?: FreeLessonItem | null
  courseAudio?: FreeLessonItem | null
  courseVideo?: FreeLessonItem | null
  courseArticles?: FreeLessonItem[] | null
  courseAudios?: FreeLessonItem[] | null
  courseVideos?: FreeLessonItem[] | null
  courseWareVoList?: { content: string }[] | null
  /** The lesson, with its homework. */
  courseMaterial?: { materialId: Id, ask?: string | null, answer?: string | null } | null
}

export interface TrialSection { chapterName: string, dataList: FreeLessonItem[] }

/** The lesson's chapters, followed by the items that are in no chapter. */
export function sectionsOf({ chapterMap, courseArticle, courseArticles, courseAudio, courseAudios, courseVideo, courseVideos }: FreeLessonContents): TrialSection[] {
  const others = [courseArticle, courseArticles, courseAudio, courseAudios, courseVideo, courseVideos].flatMap(part => part ?? [])
  return [...chapterMap ?? [], ...others.length ? [{ chapterName: '', dataList: others }] : []]
}
