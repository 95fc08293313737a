import type { Endpoints } from './server.ts'
import type { Item } from './study.ts'
import dayjs from 'dayjs'
import { books } from './books.ts'
import { courses } from './courses.ts'
import { isKnownToDoctors } from './doctor-search.ts'
import { foundArticles, foundAudio, foundTopics } from './find-pages.ts'
import { inApp } from './home.ts'
import { coverOf, entries } from './knowledge/entries.ts'
import { kinds } from './knowledge/kinds.ts'
import { toHtml } from './knowledge/written.ts'
import { passagesOf } from './library.ts'
import { passages } from './passages.ts'
import { secrets } from './secrets-written.ts'
import { toSecret } from './secrets.ts'
import { paged, picture } from './server.ts'
import { conTypeOf, conTypes, materialIdOf, materialsOf } from './study.ts'

// Everything that can be searched for. Its words stand in `text`, and beside them what the app gets of it.

interface Searched { text: string, title: string, daysAgo?: number }

const wordsOf = (html = '') => html.replace(/<[^>]+>/g, '')

const foundCourses = courses.map(({ id, title, subtitle, teacher, tag, about }) => ({
  text: title + subtitle + teacher + tag + wordsOf(about),
  courseid: id,
  title,
  descr: subtitle,
  speaker: teacher,
  photo: picture(title, 148, 148),
}))

const foundContents = courses.flatMap(course => materialsOf(course).flatMap((material, index) => {
  const materialId = materialIdOf(course, index)
  const toContent = ({ id, title, isFree, content }: Partial<Item> & Pick<Item, 'id' | 'title'>, s_type: number) => ({
    text: title + wordsOf(content),
    publish_time: dayjs().subtract(30 + id % 90, 'day').format('YYYY-MM-DD'),
    id: materialId,
    title,
    s_type,
    business_id: id,
    course_id: course.id,
    course_name: course.title,
    is_hidden: isFree ? 1 : 0,
  })
  const { type, items, title } = material
  const own = items.map(item => toContent(item, conTypes[item.type][0]!))
  // an album of articles is found as a whole, too
  return type === 'article' && items.length > 1 ? [toContent({ id: materialId, title }, conTypeOf(material)), ...own] : own
}))

const foundSecrets = secrets.map(secret => ({ text: secret.title + secret.teacher + wordsOf(secret.content), ...toSecret(secret) }))

/** A caution of which the beginning is cut off would say the opposite. */
const cautions = ['toxicity', 'useAttention', 'precautions', 'prohibition', 'adverseReactions', 'medicineInteractions']

const foundEntries = entries.map((entry) => {
  const { kind: businessType, id: businessId, name: businessName } = entry
  const shown = ['definition', ...Object.keys(kinds[businessType].sections)].filter(field => typeof entry[field] === 'string' && !cautions.includes(field))
  // the table of what a formula is made of comes last, since a list has the beginning as plain text
  const content = shown.map(field => toHtml(entry[field] as string)).sort((one, other) => Number(one.includes('<table>')) - Number(other.includes('<table>'))).join('')
  return { text: businessName + wordsOf(content), title: businessName, businessType, businessId, businessName, content: `<p>${businessName}：</p>${content}`, coverImg: coverOf(entry) }
})

/** What holds the word, with that in its title first. */
function search<Row extends Searched>(rows: readonly Row[], keyword: string) {
  const found = rows.filter(({ text }) => keyword && text.includes(keyword))
  return [...found.filter(({ title }) => title.includes(keyword)), ...found.filter(({ title }) => !title.includes(keyword))]
    .map(({ text, daysAgo, ...row }) => daysAgo === undefined ? row : { ...row, publishTime: dayjs().subtract(daysAgo, 'day').format('YYYY-MM-DD') })
}

const findPassages = (keyword: string) => keyword ? books.flatMap(({ id: bookId, bookName }) => passagesOf(bookId, keyword).map(passage => ({ ...passage, bookId, bookName }))) : []

const passageText = ({ quote, note }: typeof passages[number]) => quote + note

const discovered = [...foundArticles, ...foundTopics, ...foundAudio]

interface Asked { pageNo: number, pageSize: number }
const part = (rows: readonly object[], page: Asked) => ({ list: paged(rows, page).records, totalCount: rows.length })
const searchIn = (rows: readonly Searched[]) => ({ keyword, ...page }: Asked & { keyword: string }) => part(search(rows, keyword), page)

/** By where they are searched for; each finds something there. */
const hotWords: Record<number, string[]> = {
  2: ['桂枝汤', '陈皮', '咳嗽', '足三里', '伤寒论'],
  3: ['湿气', '六味地黄丸', '煎药', '华法林'],
  4: ['上古天真论', '阴阳', '补益', '清明'],
  5: ['误会', '睡前', '伤寒论'],
  6: ['治未病', '桂枝汤', '望闻问切', '足三里'],
}

/** What the editors recommend: what a word reads, and what is searched for. */
const recommended = [['桂枝汤怎么喝', '桂枝汤'], ['家里的艾条', '艾灸']] as const

/** Names that learners may begin to type. */
const names = [...new Set([...entries.map(({ name }) => name), ...[...courses, ...books.map(({ bookName: title }) => ({ title }))].map(({ title }) => title)])]

export default {
  '/api/search/getHotSearhList': ({ type }) => hotWords[type]?.map((searchkey, index) => ({ id: type * 100 + index, searchkey })) ?? [],
  '/api/search/getHotSearhListNew': () => ({
    listRecord: ['桂枝', '感冒', '陈皮', '足三里', '伤寒论', '失眠'].map(searchkey => ({ searchkey })),
    listRecommendWord: recommended.map(([recommendWordFront, recommendWord], index) => ({ id: index + 1, recommendWordFront, recommendWord })),
  }),
  '/api/search/getSearchAd': () => ({ banners: [{ id: 200, title: '《伤寒论》十二讲', img: picture('伤寒论', 718, 144, '从一张桂枝汤走进六经'), ...inApp(1, 1) }] }),
  '/api/search/getRecommendWordList': ({ recommendWord }) => names.flatMap((keyword, index) => keyword.includes(recommendWord) ? [{ id: index + 1, keyword }] : [])
    .sort((one, other) => one.keyword.indexOf(recommendWord) - other.keyword.indexOf(recommendWord))
    .slice(0, 10),
  '/api/search/addRecord': () => null,
  '/api/search/addRecommendWordRecord': () => null,
  '/api/search/saveRecommendWordViewRecord': () => null,

  '/search/searchContent': ({ keyword }) =>
    [foundCourses, foundContents, foundSecrets, foundEntries, discovered].some(rows => search<Searched>(rows, keyword).length) || findPassages(keyword).length || isKnownToDoctors(keyword) ? 1 : 0,
  '/course/searchCourseListByFieldPage': searchIn(foundCourses),
  '/course/searchCourseListByField': ({ keyword }) => search(foundCourses, keyword),
  '/course/searchCourseContentListByFieldPage': searchIn(foundContents),
  '/course/searchCourseContentListByCourseIdPage': ({ courseId, ...asked }) => searchIn(foundContents.filter(({ course_id }) => course_id === Number(courseId)))(asked),
  '/secretSearch/searchSecretListByFieldPage': searchIn(foundSecrets),
  '/medicineSearch/searchMedicineListByFieldPage': searchIn(foundEntries),
  '/book/searchBookListByFieldPage': ({ keyword, ...page }) => part(findPassages(keyword), page),
  '/search/searchListByFieldPageV2': ({ keyword }) => {
    const found = [foundArticles, foundTopics, foundAudio].map(rows => search<Searched>(rows, keyword))
    return { list: found.flatMap((rows, index) => rows.slice(0, index === 1 ? 1 : 2)), count: found.flat().length }
  },
  '/search/searchListPage': ({ conType, ...asked }) => searchIn(discovered.filter(row => row.conType === Number(conType)))(asked),
  '/search/searchMoreListPageNew': asked => ({ specialPage: searchIn([...foundTopics, ...foundArticles])(asked), audioPage: searchIn(foundAudio)(asked) }),

  '/api/souSou/getSouSouList': ({ title, ...page }) => paged(passages.filter(passage => (passage.title + passageText(passage) + passage.source).includes(title)), page)
    .records
    .map(passage => ({ id: passage.id, title: passage.title, abstract: passageText(passage), source: passage.source })),
} satisfies Endpoints
