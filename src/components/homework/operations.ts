import type { AlbumHomework, HomeworkSheet } from './kinds'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'

interface CampHomework { token: string, trainingCampId: Id, trainingCampContentId: Id }
interface SchoolHomework extends CampHomework { trainingCampTaskId: Id }
export interface Answers { questionHomeworkId?: Id, answerList: { problemId: Id, answer: string, imageList: string[] }[] }
interface Picture { file: Blob, token: string }
interface Visibility { token: string, userWeekHomeworkId: Id, isOpen: 0 | 1 }
interface NextPage { pageNo: number, pageSize: number }

declare module '@/common/server' {
  interface Operations {
    weekHomeworkList: [CampHomework & { userWeekHomeworkId?: Id }, HomeworkSheet]
    weekHomeworkSubmit: [CampHomework & Answers, { id: Id }]
    weekHomeworkOpen: [Visibility, unknown]
    /** Gives the picture's address. */
    weekHomeworkImgUpload: [Picture, string]
    getWeekHomeworkAlbumPage: [CampHomework & NextPage & { questionHomeworkId: Id }, PageReply<AlbumHomework>]

    psHomeworkList: [SchoolHomework & { userWeekHomeworkId?: Id }, HomeworkSheet]
    psHomeworkSubmit: [SchoolHomework & Answers & { taskEnterTime?: string }, { id: Id }]
    psHomeworkOpen: [Visibility & { trainingCampId: Id }, unknown]
    psHomeworkImgUpload: [Picture, string]
    getPSHomeworkAlbumPage: [SchoolHomework & NextPage, PageReply<AlbumHomework>]
  }
}
