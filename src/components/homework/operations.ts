import type { AlbumHomework, HomeworkSheet } from './kinds'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'

interface Place { token: string, trainingCampId: Id, trainingCampContentId: Id }
interface SchoolPlace extends Place { trainingCampTaskId: Id }
interface Answers { questionHomeworkId?: Id, answerList: { problemId: Id, answer: string, imageList: string[] }[] }
interface Picture { file: Blob, token: string }
interface Visibility { token: string, userWeekHomeworkId: Id, isOpen: 0 | 1 }
interface NextPage { pageNo: number, pageSize: number }

declare module '@/common/server' {
  interface Operations {
    weekHomeworkList: [Place & { userWeekHomeworkId?: Id }, HomeworkSheet]
    weekHomeworkSubmit: [Place & Answers, { id: Id }]
    weekHomeworkOpen: [Visibility, unknown]
    /** Gives the picture's address. */
    weekHomeworkImgUpload: [Picture, string]
    getWeekHomeworkAlbumPage: [Place & NextPage & { questionHomeworkId: Id }, PageReply<AlbumHomework>]

    psHomeworkList: [SchoolPlace & { userWeekHomeworkId?: Id }, HomeworkSheet]
    psHomeworkSubmit: [SchoolPlace & Answers & { taskEnterTime?: string }, { id: Id }]
    psHomeworkOpen: [Visibility & { trainingCampId: Id }, unknown]
    psHomeworkImgUpload: [Picture, string]
    getPSHomeworkAlbumPage: [SchoolPlace & NextPage, PageReply<AlbumHomework>]
  }
}
