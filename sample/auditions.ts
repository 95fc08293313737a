/*
 * Lists the lessons of a course that are free to try, with further reading as one album.
 */
import type { Endpoints } from './server.ts'
import { dayText } from './articles.ts'
import { readingAlbum } from './course-articles.ts'
import { paged } from './server.ts'
import { conTypes, courseOf, materialIdOf, materialsOf } from './study.ts'

export default {
  '/api/lectures/freeMaterials': ({ courseId, ...page }) => {
    const course = courseOf(courseId)
    return paged(materialsOf(course).flatMap(({ title, items }, index): object[] => {
      const materialId = materialIdOf(course, index)
      // further reading is handed out as a whole
      if (title === readingAlbum.title)
        return [{ conId: materialId, materialId, articleAlbum: { title, conType: 8, publishTime: dayText(30) } }]
      // The computed key names the field after the lesson's type. Days since publishing are
      // derived from the id and stay between 30 and 119: 1001 % 90 is 11, which gives 41.
      return items.filter(({ isFree }) => isFree).map(({ id, title, type }) => ({ conId: id, materialId, [type]: { title, conType: conTypes[type][0], publishTime: dayText(30 + id % 90) } }))
    }), page)
  },
} satisfies Endpoints
