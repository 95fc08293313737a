import type { Endpoints } from './server.ts'
import { dayText } from './articles.ts'
import { paged } from './server.ts'
import { conTypes, courseOf, materialIdOf, materialsOf } from './study.ts'

export default {
  '/api/lectures/freeMaterials': ({ courseId, ...page }) => {
    const course = courseOf(courseId)
    return paged(materialsOf(course).flatMap(({ items }, index) => items.filter(({ isFree }) => isFree).map(({ id, title, type }) => ({
      conId: id,
      materialId: materialIdOf(course, index),
      [type]: { title, conType: conTypes[type][0], publishTime: dayText(30 + id % 90) },
    }))), page)
  },
} satisfies Endpoints
