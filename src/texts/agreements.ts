import course from './course-agreement.html?raw'
import school from './school-agreement.html?raw'
import year from './year-card-agreement.html?raw'

/** The purchase agreements. */
export const agreements = {
  course: { title: '课程服务协议', html: course },
  school: { title: '医塾服务协议', html: school },
  year: { title: '年卡服务协议', html: year },
}
