/*
 * Turns the marks a learner has left into pages of what they collected. A pattern picks marks by
 * name and captures the ids in them, which are then looked up among the articles, topics, audio,
 * albums or knowledge entries. Courses go the other way: each course is walked lesson by lesson
 * and its items are checked against the marks, so these lists follow the order of the courses, not
 * of collecting.
 */
import type { Course } from './courses.ts'
import type { Endpoints, Learner } from './server.ts'
import { episodeOf } from './album-pages.ts'
import { albums } from './albums.ts'
import { countText, dayText } from './articles.ts'
import { courses } from './courses.ts'
import { foundArticles, foundAudio, foundTopics } from './find-pages.ts'
import { coverOf, entries } from './knowledge/entries.ts'
import { kinds } from './knowledge/kinds.ts'
import { toHtml } from './knowledge/written.ts'
import { collectedBy } from './marks.ts'
import { paged, picture } from './server.ts'
import { conTypeOf, conTypes, courseOf, materialIdOf, materialsOf } from './study.ts'

interface Sought { title?: string }

/** What a learner has collected of these things, the latest first, as far as its title holds what they search for. */
function pick<Thing extends { title: string }>(ids: string[][], find: (...id: string[]) => Thing | undefined, { title = '' }: Sought) {
  // A mark whose thing is not found drops out before its title is read. Without a search, the
  // default empty title matches everything.
  return ids.map(id => find(...id)).filter(thing => thing !== undefined).filter(thing => thing.title.includes(title))
}

/**
 * Ids arrive as text captured from a mark's name, hence the conversion before comparing.
 */
const find = <Thing extends { businessId: number }>(things: readonly Thing[]) => (id: string) => things.find(({ businessId }) => businessId === Number(id))

/** Articles, topics, audio and albums, by the numbers of their kinds. */
const discovered: Record<number, (id: string) => ({ title: string } & Record<string, unknown>) | undefined> = {
  0: (id) => {
    const found = find(foundArticles)(id)
    return found && { title: found.title, authorNames: found.author, publishTime: dayText(found.daysAgo), logo: found.photo }
  },
  4: (id) => {
    const found = find(foundTopics)(id)
    return found && { title: found.title, descr: found.description, formatCount: found.formatCountView, publishTime: dayText(found.daysAgo), logo: found.logo }
  },
  5: (id) => {
    const found = find(foundAudio)(id)
    return found && { title: found.title, formatCount: found.formatCountView, duration: found.duration, publishTime: episodeOf(id).formatPublishTime, logo: found.logo }
  },
  // Albums are matched by their id, not by a businessId, so the helper above does not fit here.
  6: (id) => {
    const found = albums.find(album => album.id === Number(id))
    return found && { title: found.title, descr: found.description, formatCount: countText(found.countView), countChapter: found.episodes.length, publishTime: dayText(found.daysAgo), logo: picture(found.title, 148, 148) }
  },
}

function entryOf(kind: string, id: string) {
  // Kind and id are compared together, because the mark carries both.
  const entry = entries.find(entry => entry.kind === Number(kind) && entry.id === Number(id))
  if (!entry)
    return undefined
  // Takes the definition if it is text, otherwise the first section that is, in the order the kind
  // lists them; fields of another type are passed over.
  const content = ['definition', ...Object.keys(kinds[entry.kind].sections)].map(field => entry[field]).find(text => typeof text === 'string') as string | undefined
  return { title: entry.name, type: entry.kind, businessId: entry.id, content: content ? toHtml(content) : null, coverImg: coverOf(entry) }
}

/** What a learner has collected in a course, lesson by lesson. Whoever collects a lesson as a whole has all it holds. */
function lessonsOf(course: Course, learner: Learner) {
  // The first set holds single items, the second whole lessons; an item counts as collected if
  // either covers it.
  const [items, materials] = [/^course-(\d+)$/, /^material-(\d+)$/].map(name => new Set(collectedBy(learner, name).map(([id]) => Number(id)))) as [Set<number>, Set<number>]
  return materialsOf(course).flatMap((material, index) => {
    // The id depends on the lesson's place in the full course, so lessons with nothing collected
    // are skipped only after this, not filtered out beforehand.
    const materialid = materialIdOf(course, index)
    const collected = material.items.filter(({ id }) => items.has(id) || materials.has(materialid))
    if (!collected.length)
      return []
    // Counts what the lesson holds, not what was collected: one item saved out of three still
    // appears under its album.
    const isAlbum = material.items.length > 1
    // A lesson with a single item has albumId 0; otherwise the id is the lesson's own, by which
    // the last endpoint finds the list again.
    const place = { materialid, courseId: course.id, albumId: isAlbum ? materialid : 0 }
    // The second number of a type is used only for an article inside an album; everything else
    // takes the first.
    const list = collected.map(({ id, title, type }) => ({ title, conType: conTypes[type][type === 'article' && isAlbum ? 1 : 0]!, conId: id, ...place }))
    // A single item stands as its own row, while an album gets a row of its own with the items in
    // its list.
    return [isAlbum ? { title: material.title, conType: conTypeOf(material), conId: materialid, ...place, list } : { ...list[0]!, list }]
  })
}

export default {
  '/api/userCollect/getUserCollectList': ({ type, ...params }, learner) =>
    paged(pick(collectedBy(learner, new RegExp(`^collected-${Number(type)}-(\\d+)$`)), (id) => {
      // A type without an entry in the table finds nothing, so the page comes out empty instead of
      // failing.
      const found = discovered[type]?.(id!)
      return found && { ...found, conId: Number(id) }
    }, params), params),
  '/api/userCollect/getUserMedicineCollectPage': (params, learner) =>
    paged(pick(collectedBy(learner, /^knowledge-(\d)-(\d+)-collect$/), (kind, id) => entryOf(kind!, id!), params), params),
  '/api/userCollect/getUserCollectListForApp': ({ title = '', ...page }, learner) =>
    paged(courses.filter(course => course.title.includes(title) && lessonsOf(course, learner).length).map((course) => {
      const { id, title } = course
      // The type shown is that of the course's first lesson, whichever was collected. The age in
      // days is derived from the id: course 2 gives 30 + 22 = 52.
      return { courseId: id, title, conType: conTypeOf(materialsOf(course)[0]!), publishTime: dayText(30 + id * 11), photo: picture(title, 222, 166) }
    }), page),
  '/api/userCollect/getCourseCollectTwoList': ({ courseId, ...page }, learner) =>
    paged(lessonsOf(courseOf(courseId), learner).map(({ list, ...lesson }) => lesson), page),
  '/api/userCollect/getCourseAlbumBelowCollectList': ({ courseId, albumId }, learner) =>
    lessonsOf(courseOf(courseId), learner).find(lesson => lesson.albumId === Number(albumId))?.list,
} satisfies Endpoints
