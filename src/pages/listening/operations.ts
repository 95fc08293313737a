import type { NewCourse, Pick } from './courses.vue'
import type { CourseAlbum } from './curriculum/curriculum-article-list.vue'
import type { CourseArticle } from './curriculum/curriulum-article.vue'
import type { StationMessages } from './station-messages'
import type { AudioListEntry, Id } from '@/common/contents'
import type { PromotionItem } from '@/common/promotion'
import type { PageReply } from '@/common/reply'
import type { BoughtLesson, SingleLesson } from '@/common/single-lesson'
import type { Mark } from '@/common/taps'
import type { LearningPath } from '@/components/course/path-card.vue'
import type { AuditionMaterial } from '@/components/course/trial-materials.vue'

type Picks = Record<'hotCourseList' | 'experienceCourseList' | 'memberCourseList', Pick[] | null>

declare module '@/common/server' {
  interface Operations {
    // the home tab
    getStudyProgress: [{ token: string }, unknown]
    selectMsgInStationFloat: [{ token: string }, StationMessages | null]
    updateMsgInStationReadStatus: [{ token: string, msgId?: Id }, unknown]

    // the course centre
    bannerList4Selection: [{ appKey: string, requestSource: string }, { banners: PromotionItem[] | null }]
    courseLearning: [{ pageNo: number, pageSize: number, type?: string }, PageReply<LearningPath>]
    courseNewest: [{ type?: string }, NewCourse[] | null]
    courseRecommend: [{ recommendLocation: number }, Picks]
    addViewCount: [{ token: string, recommendLocation: number, courseId: Id, id: Id }, unknown]

    // articles of a course, and what can be tried of it
    getCourseArticleInfo: [{ conId?: string, token: string, courseId?: string, conType?: string, materialId?: string }, CourseArticle | null]
    getUserCourseInfo: [{ materialId: string, courseId: string, token: string, conType?: string, conId?: string }, (BoughtLesson & CourseAlbum) | null]
    freeMaterials: [{ pageNo: number, pageSize: number, courseId: string, token: string }, PageReply<AuditionMaterial>]
    freeMaterialInfo: [{ courseId?: string, conType?: string, conId?: string }, (SingleLesson & CourseAlbum) | null]

    // a lesson that was bought, by itself
    getAllAudioByCourseId: [{ courseId: string, token: string, cateId: Id | null }, { courseAudioList: AudioListEntry[] | null } | null]
    courseCollect: [{ courseId: string, token: string, materialId: Id, status: Mark, conId?: Id }, unknown]
  }
}
