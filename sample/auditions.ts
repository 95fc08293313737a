import type { Endpoints } from './server.ts'
import { dayText } from './articles.ts'
import { paged } from './server.ts'
import { courseOf, materialIdOf, materialsOf } from './study.ts'

const conTypes = { video: 3, audio: 5, article: 0, live: 11 }

export default {
  '/api/lectures/freeMaterials': ({ courseId, ...page }) => {
    const course = courseOf(courseId)
    return paged(materialsOf(course).flatMap(({ items }, index) => items.filter(({ isFree }) => isFree).map(({ id, title, type }) => ({
      conId: id,
      materialId: materialIdOf(course, index),
      [type]: { title, conType: conTypes[type], publishTime: dayText(30 + id % 90) },
    }))), page)
  },
} satisfies Endpoints
