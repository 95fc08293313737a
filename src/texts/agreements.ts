import course from './course-agreement.html?raw'
import year from './year-card-agreement.html?raw'

/** The purchase agreements. */
export const agreements = {
  course: { title: '课程服务协议', html: course },
  year: { title: '年卡服务协议', html: year },
}
