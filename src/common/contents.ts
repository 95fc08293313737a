// A course's contents: lessons, which hold items or chapters of items. Lessons stay in the server's order,
// which is the order they play in, whichever way they are shown.

export type Id = number | string

/** What is read, watched or heard. */
export interface CourseContentItem {
  id: Id
  title: string
  /** As text for audio, in seconds for video. */
  duration?: Id
  durationS?: string
  /** Percent. */
  playProgress?: number
  /** Where the learner stopped, in seconds. */
  playProgressEntity?: { duration: number } | null
  anchor?: string
  logo?: string
  /** The address of an audio. */
  aliUrl?: string
  /** The video service's name of a video. */
  aliVid?: string
  /** 0 is collected. */
  collectStatus?: number
}

export interface CourseChapter {
  chapterName: string
  dataList: CourseContentItem[]
  isFolded?: boolean
}

export type CourseEntry = CourseContentItem | CourseChapter

/** A lesson's contents, as the server sends them. */
export interface LessonContents {
  courseArticle?: CourseContentItem | null
  courseAudio?: CourseContentItem | null
  courseVideo?: CourseContentItem | null
  courseAudios?: CourseContentItem[] | null
  courseVideos?: CourseContentItem[] | null
  courseArticles?: CourseContentItem[] | null
  chapterMap?: { chapterName: string, dataList?: CourseContentItem[] | null }[] | null
}

export interface LiveSession {
  id: Id
  /** 0 not started, 1 live, 2 ended. */
  liveStatus: number
  [field: string]: unknown
}

/** A lesson. */
export interface CourseMaterial {
  materialId: Id
  title: string
  /** Decides how all its items open; see `kindOf`. */
  conType: number
  courseId?: Id
  albumId?: Id
  cateId?: Id
  /** Only 0 is shown; the others play in their turn. */
  isHidden?: number
  /** 1 finished, 2 not yet. */
  isFinished?: number
  /** The learner may enter this live lesson. */
  isUnlocked?: boolean | number
  liveSession?: LiveSession | null
  /** The contents of the lesson studied last. */
  userCourseInfoVo?: LessonContents | null
  /** Its items and chapters, once they are here. */
  list?: CourseEntry[]
  isOpen?: boolean
}

/** An entry of the list that plays on when the study page is gone. Only audio stands in it. */
export interface AudioListEntry {
  audioid: Id
  /** Its lesson. */
  materialId: Id
  /** 0 outside albums. */
  albumid: Id
  title: string
  anchor: string
  logo: string
  duration: string
  aliUrl: string
  playProgress?: number
  /** Only 1 is shown, unlike a lesson's. */
  isHidden?: number
}

/** What plays, as learning records and players read it. */
export interface PlayRecord {
  courseId: Id
  materialId: Id
  albumId?: Id
  conType: number
  id: Id
  title: string
  durationTotal?: Id
  playProgress?: number
  /** Where it starts, in seconds. */
  playTime: number
  anchor?: string
  logo?: string
  aliUrl?: string
  collectStatus?: number
  /** The audio list decides what follows, not the contents. */
  isAudioListPlay: boolean
  audioCourseIndex: number
}

/** An item in its lesson. Without one, the lesson's contents are not here yet. */
export interface Place { lesson: CourseMaterial, item?: CourseContentItem }

export type LessonKind = 'article' | 'audio' | 'video' | 'live'

const kinds: Partial<Record<Id, LessonKind>> = { 0: 'article', 3: 'video', 5: 'audio', 6: 'audio', 7: 'video', 8: 'article', 11: 'live' }

/** What a lesson's items open in: the article reader, one of the players, or the live room. */
export const kindOf = (conType: Id): LessonKind => kinds[conType] ?? 'audio'

export const kindNames = { article: '图文', audio: '音频', video: '视频', live: '直播' }

export const isSame = (one?: Id, other?: Id) => String(one) === String(other)

export const isChapter = (entry: CourseEntry): entry is CourseChapter => 'dataList' in entry

export function entriesOf(contents: LessonContents | null): CourseEntry[] {
  const { courseArticle, courseAudio, courseVideo, courseAudios, courseVideos, courseArticles, chapterMap } = contents ?? {}
  const chapters = chapterMap?.map(chapter => ({ ...chapter, dataList: chapter.dataList ?? [] }))
  return [courseArticle, courseAudio, courseVideo, courseAudios, courseVideos, courseArticles, chapters].flatMap<CourseEntry>(part => part ?? [])
}

/** All items of a lesson, in the order they play. */
export function itemsOf({ list = [] }: CourseMaterial): CourseContentItem[] {
  return list.flatMap(entry => isChapter(entry) ? entry.dataList : entry)
}

export function findLesson(lessons: CourseMaterial[], materialId?: Id) {
  return lessons.find(lesson => isSame(lesson.materialId, materialId))
}

export function findItem(lesson: CourseMaterial, id?: Id) {
  return itemsOf(lesson).find(item => isSame(item.id, id))
}

/** The lesson that a course opens with: the wanted one, else the one studied last, else the first to play. */
export function openingLesson(lessons: CourseMaterial[], wanted?: Id) {
  const studied = wanted === undefined ? lessons.filter(lesson => lesson.userCourseInfoVo).at(-1) : findLesson(lessons, wanted)
  return studied ?? lessons.find(({ conType }) => ['audio', 'video'].includes(kindOf(conType))) ?? lessons[0]
}

/** The item that a lesson studied before goes on with: the one left half-way, else the first that is not finished. */
export function openingItem(lesson: CourseMaterial) {
  const items = itemsOf(lesson)
  const unfinished = items.filter(item => progressOf(item) < 100)
  return unfinished.find(item => item.playProgressEntity) ?? unfinished[0] ?? items[0]
}

/** The place after this one, or before it. Lessons to read are passed over; a live lesson ends the order. */
export function turn(lessons: CourseMaterial[], { lesson, item }: Place, step: 1 | -1): Place | undefined {
  const items = itemsOf(lesson)
  const beside = item && items[items.indexOf(item) + step]
  if (beside)
    return { lesson, item: beside }
  let index = lessons.indexOf(lesson) + step
  while (lessons[index] && kindOf(lessons[index]!.conType) === 'article')
    index += step
  const next = lessons[index]
  return next && kindOf(next.conType) !== 'live' ? { lesson: next, item: itemsOf(next).at(step > 0 ? 0 : -1) } : undefined
}

/** The lessons as they are shown. */
export function inOrder(lessons: CourseMaterial[], isDescending: boolean) {
  return isDescending ? [...lessons].reverse() : lessons
}

/** How far an item is, or a chapter on the whole, in percent. */
export function progressOf(entry: CourseEntry): number {
  if (!isChapter(entry))
    return Math.min(100, entry.playProgress ?? 0)
  const sum = entry.dataList.reduce((total, item) => total + progressOf(item), 0)
  return Math.floor(sum / (entry.dataList.length || 1))
}

export function toPlayRecord(courseId: Id, { lesson, item }: Required<Place>, list: Pick<PlayRecord, 'isAudioListPlay' | 'audioCourseIndex'>): PlayRecord {
  const { materialId, albumId, conType } = lesson
  const { id, title, duration, playProgress, playProgressEntity, anchor, logo, aliUrl, collectStatus } = item
  const about = { courseId, materialId, albumId, conType, id, title, playProgress, anchor, logo, aliUrl, collectStatus }
  return { ...about, ...list, durationTotal: duration, playTime: playProgressEntity?.duration ?? 0 }
}

/** Marks how far an item is, and where to go on. Progress is never lost, and with its last item a lesson is finished. */
export function markProgress({ lesson, item }: Required<Place>, percent: number, seconds = 0) {
  item.playProgress = Math.max(progressOf(item), percent)
  // what has been played to its end starts over
  if (seconds || percent === 100)
    item.playProgressEntity = { duration: percent === 100 ? 0 : seconds }
  if (lesson.isFinished === 2 && itemsOf(lesson).every(other => progressOf(other) === 100))
    lesson.isFinished = 1
}
