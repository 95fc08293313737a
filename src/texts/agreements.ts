import course from './course-agreement.html?raw'
import year from './year-card-agreement.html?raw'

/** What learners agree to with what they buy. */
export const agreements = {
  course: { title: '课程服务协议', html: course },
  year: { title: '年卡服务协议', html: year },
}
