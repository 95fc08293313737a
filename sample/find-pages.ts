import type { Endpoints } from './server.ts'
import { episodeDaysAgo, episodeOf } from './album-pages.ts'
import { albums } from './albums.ts'
import { articles, countText, dayText } from './articles.ts'
import { markOf } from './marks.ts'
import { passages } from './passages.ts'
import { paged, picture, Refusal } from './server.ts'
import { topics } from './topics.ts'

const categories = [...new Set(articles.map(({ category }) => category))]

const isNew = (daysAgo: number) => daysAgo < 3 ? 1 : 0

// ---- what there is, as the search knows it; its words stand in `text` ----

export const foundArticles = articles.map(({ id, title, author, photo, countView, daysAgo, content }) => ({
  text: title + author + content.replace(/<[^>]+>/g, ''),
  daysAgo,
  businessId: id,
  conType: 0,
  title,
  author,
  photo,
  formatCountView: countText(countView),
}))

export const foundTopics = topics.map(({ id, title, description, countCollect }, index) => ({
  text: title + description,
  daysAgo: 6 + index * 9,
  businessId: id,
  conType: 4,
  title,
  description,
  photo: picture(title, 148, 148),
  logo: picture(title, 148, 148),
  formatCountView: countText(countCollect * 14),
}))

export const foundAudio = albums.flatMap(album => album.episodes.map(({ id }, index) => {
  const { title, photo, duration, formatCountView } = episodeOf(id)
  return { text: title + album.title, daysAgo: episodeDaysAgo(album, index), businessId: id, conType: 5, title, description: album.title, photo, logo: photo, duration, formatCountView }
}))

export default {
  '/api/article/getArticleCateList': () => categories.map((cateName, index) => ({ cateId: index + 1, cateName })),
  '/api/article/getArticleList': params => paged(articles.filter(({ category }) => !params.cateId || category === categories[params.cateId - 1]).map(({ id, title, author, photo, countView, daysAgo }) => ({
    articleid: id,
    title,
    authornames: author,
    photo,
    countView: countText(countView),
    formatCountView: countText(countView),
    formatPublishTime: dayText(daysAgo),
    isNew: isNew(daysAgo),
  })), params),

  '/api/special/getSpecialCateList': () => [{ cateId: 1, cateName: '图文' }, { cateId: 2, cateName: '声音' }],
  '/api/special/getSpecialList': params => paged(foundTopics.filter((_, index) => !params.cateId || (topics[index]!.articles.length ? 1 : 2) === Number(params.cateId)).map(({ businessId: specialId, title: specialName, daysAgo, ...topic }) => ({
    specialId,
    specialName,
    description: topic.description,
    logo: topic.logo,
    formatCountView: topic.formatCountView,
    formatPublishTime: dayText(daysAgo),
  })), params),

  // a little of everything, newest first
  '/api/audio/getRecommendList': params => paged([
    ...articles.map(({ id, title, author, photo, countView, daysAgo }) => ({ type: 0, businessId: id, title, author, photo, formatCountView: countText(countView), daysAgo })),
    ...foundTopics.map(({ businessId, title, logo, formatCountView, daysAgo }) => ({ type: 4, businessId, title, author: '青穹编辑部', logo, formatCountView, daysAgo })),
    ...albums.map(({ id, title, author, photo, countView, daysAgo }) => ({ type: 6, businessId: id, title, author, logo: photo, formatCountView: countText(countView), daysAgo })),
    ...albums.slice(0, 3).map(({ author, daysAgo, episodes }) => {
      const { audioId, title, logo, formatCountView } = episodeOf(episodes.at(-1)!.id)
      return { type: 5, businessId: audioId, title, author, logo, formatCountView, daysAgo }
    }),
  ].sort((one, other) => one.daysAgo - other.daysAgo).map(({ daysAgo, ...item }) => ({
    ...item,
    formatPublishTime: dayText(daysAgo),
    isNew: isNew(daysAgo),
  })), params),

  '/api/souSou/getSouSouDetail': ({ itemId }, learner) => {
    const passage = passages.find(({ id }) => id === Number(itemId))
    if (!passage)
      throw new Refusal(1001, '这一条已经不在了')
    const { id, title, quote, note, source } = passage
    return {
      itemId: id,
      title,
      abstractContent: `${quote && `<blockquote>${quote}</blockquote>`}<p>${note}</p>`,
      source,
      isCollect: markOf(learner, `collected-passage-${id}`),
      isFavour: markOf(learner, `liked-passage-${id}`),
      countFavour: 0,
    }
  },
} satisfies Endpoints
