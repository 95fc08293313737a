import type { Id } from './contents'
import type { PlayCredentials } from '@/platform/video-service'

interface SharedCamp { token: string, trainingCampId?: Id, shareType?: number, trainingCampTaskId?: Id, trainingCampContentId?: Id }

declare module './server' {
  interface Operations {
    bannerModalViewAdd: [{ userId?: Id, appKey?: string, id: Id, viewType?: number, deviceId: string }, unknown]
    getVideoPlaySTS: [{ videoId: Id }, PlayCredentials]

    // each gives the key that names who shared
    activityPromoteShare: [{ id?: Id, token: string }, string]
    dealDoctorExperienceShare: [{ experienceId?: Id, token: string }, string]
    getMyCertificateShareKey: [{ trainingCampId?: Id, token: string }, string]
    psHomeworkShare: [{ userWeekHomeworkId?: Id, token: string }, string]
    shareRecord: [{ courseId: Id, token: string }, string]
    trainingCampShare: [SharedCamp, string]
    weekHomeworkShare: [{ userWeekHomeworkId?: Id, token: string }, string]
  }
}
