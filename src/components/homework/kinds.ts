import type { Id } from '@/common/contents'

/** A question of a homework. All are answered in the learner's own words, with pictures where they help. */
export interface HomeworkQuestion {
  id: Id
  /** HTML. */
  questionTitle: string
  /** How long the answer has to be at least. */
  wordNumber?: number | null
  /** The set of questions it belongs to. */
  questionHomeworkId: Id
  // what was handed in, where a homework is read: HTML, the addresses of pictures, and the tutor's comment as HTML
  answer?: string | null
  images?: string | null
  analysis?: string | null
}

/** The pictures of an answer, whose addresses come joined. */
export const picturesOf = ({ images }: { images?: string | null }) => images?.split(',').filter(Boolean) ?? []

/** The homework of a week, or of a task. */
export interface HomeworkSheet {
  list: HomeworkQuestion[] | null
  contentTitle: string
  trainingCampName: string
  isCurWeek?: number
  isAllowShare?: number
  /** 1 while classmates may read it. */
  isOpen?: number
  /** 0 when it was hidden by the operator. */
  isAdminOpen?: number
  /** Null until it is marked. */
  compositeScore?: number | string | null
}

/** What a classmate has handed in, as their album lists it. */
export interface AlbumHomework {
  id: Id
  face: string
  alias: string
  questionTitle?: string | null
  images?: string | null
  isOpen?: number
  isAdminOpen?: number
  /** Only homework with 2 opens. */
  commentStatus?: number
  userWeekHomeworkId: Id
  trainingCampId: Id
  trainingCampContentId: Id
}

/** Where the homework of a training camp and that of the private school differ. */
export const homeworkKinds = {
  camp: {
    list: 'weekHomeworkList',
    submit: 'weekHomeworkSubmit',
    open: 'weekHomeworkOpen',
    upload: 'weekHomeworkImgUpload',
    album: 'getWeekHomeworkAlbumPage',
    /** What names a homework, in addresses and requests. */
    ids: ['trainingCampId', 'trainingCampContentId'],
    albumIds: ['trainingCampId', 'trainingCampContentId', 'questionHomeworkId'],
    openIds: [],
    result: '/pages/training-camp/week-homework-detail',
    shareIds: ['trainingCampId', 'trainingCampContentId', 'userWeekHomeworkId'],
    share: { isTrainingCampWeek: true },
    title: '本周作业',
    back: '返回本周任务',
    questionLines: 3,
    isForLearners: false,
  },
  school: {
    list: 'psHomeworkList',
    submit: 'psHomeworkSubmit',
    open: 'psHomeworkOpen',
    upload: 'psHomeworkImgUpload',
    album: 'getPSHomeworkAlbumPage',
    ids: ['trainingCampId', 'trainingCampContentId', 'trainingCampTaskId'],
    albumIds: ['trainingCampId', 'trainingCampContentId', 'trainingCampTaskId'],
    openIds: ['trainingCampId'],
    result: '/pages/private-school/week-homework-detail',
    shareIds: ['trainingCampId'],
    share: { isTrainingCamp: true, trainingCampType: 4 },
    title: undefined,
    back: '返回任务页',
    questionLines: 2,
    /** Guests are asked to sign in before anything is loaded. */
    isForLearners: true,
  },
} as const

export type HomeworkKind = keyof typeof homeworkKinds

export type HomeworkIds = Record<typeof homeworkKinds.school.ids[number], string>

/** Names a homework among all that the learner writes. */
export const placeOf = (name: HomeworkKind, ids: Partial<HomeworkIds>) => [name, ...homeworkKinds[name].ids.map(id => ids[id])].join('-')
