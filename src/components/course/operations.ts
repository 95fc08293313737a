import type { CourseCard } from './course-card.vue'
import type { CourseContents } from './course-lessons'
import type { Evaluation, Question } from './lesson-homework'
import type { CourseCategory } from './study-contents'
import type { AudioListEntry, Id, LessonContents } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { Comment } from '@/components/learner/comment-post.vue'

interface OfCourse { courseId: Id, token: string }
interface OfLesson { materialId?: Id, token: string }
interface CourseFilter { pageNo: number, pageSize: number, appKey: string, tagId: Id, sortType: number, token: string, type?: string }

declare module '@/common/server' {
  interface Operations {
    // what there is to study
    getCourseContents4App: [OfCourse, CourseContents]
    getUserCourseInfo4AppV3: [OfCourse & OfLesson, LessonContents | null]
    /** What the private school sets for a task: a lesson, by the recording that is to be studied. */
    getUserCourseInfo4PS: [OfCourse & OfLesson & { conId?: Id }, (LessonContents & { conType: number }) | null]
    getAllAudioList4AppV2: [OfCourse, { courseAudioList: AudioListEntry[] | null }]
    courseMaterialCateList: [OfCourse, CourseCategory[] | null]
    getCourseWareById4App: [{ token: string, conId: Id, conType: Id }, { content?: string | null } | null]
    /** Counts a visit to the study page. */
    dealAddOrUpdate: [OfCourse, unknown]
    courseCollectV2: [OfLesson & { courseId?: Id, status: number, conId: Id, albumId?: Id }, unknown]

    // a lesson's homework
    getAskAndAnswer4App: [OfLesson, Question]
    homeworkEvaluation: [OfLesson, Evaluation | null]
    checkWriteHomework: [OfCourse & OfLesson, boolean]

    // comments on a course
    getCourseCommentsList: [OfCourse & { pageNo: number, pageSize: number }, PageReply<Comment>]
    addCourseComment: [OfCourse & { content: string, conId: Id, type: number }, unknown]

    // lists of courses
    courseTagList: [{ type?: string }, { tagId: number, tagName: string }[]]
    courseListByType: [CourseFilter, PageReply<CourseCard>]
    courseListV3: [CourseFilter, PageReply<CourseCard>]
  }
}
