import type { GivenSchool } from './school-sheet.vue'
import type { Id } from '@/common/contents'
import type { PageReply } from '@/common/reply'
import type { CourseCard } from '@/components/course/course-card.vue'

interface MemberCourses { pageNo: number, pageSize: number, appKey: string, tagId: Id, sortType: 1, token: string }

declare module '@/common/server' {
  interface Operations {
    /** The addresses of web pages that tell what members have. */
    getYearCard: [{ token: string }, string[] | null]
    yearCardCourseTagList: [Record<string, never>, { tagId: Id, tagName: string }[] | null]
    /** The courses that the year card opens. An empty tag stands for all of them. */
    yearCardCourseList: [MemberCourses, PageReply<CourseCard>]
    getSendPrivateSchoolList: [{ token: string, isMyself: 0, pageNo: number, pageSize: number }, PageReply<GivenSchool> | null]
  }
}
