/*
 * Answers requests for an article, for what belongs beside it, and for the topics that gather
 * articles. Handlers turn an id from the request into a record through findArticle or findTopic,
 * which refuse an id they can't find, and then reshape the record into the field names of the
 * response. Two tables keyed by article id, notes and mentions, add what the article record
 * doesn't hold. Reactions are looked up by a type and an id: 0 for articles, 4 for topics.
 */
import type { Article } from './articles.ts'
import type { Kind } from './knowledge/kinds.ts'
import type { Endpoints, Learner } from './server.ts'
import { episodeOf } from './album-pages.ts'
import { articles, countText, dayText } from './articles.ts'
import { books } from './books.ts'
import { noteVisit } from './browsing-history.ts'
import { classNotice } from './camps/notice.ts'
import { courses } from './courses.ts'
import { inApp } from './home.ts'
import { entryNamed } from './knowledge/entries.ts'
import { kinds } from './knowledge/kinds.ts'
import { reactionsTo } from './reactions.ts'
import { paged, picture, Refusal } from './server.ts'
import { materialsOf } from './study.ts'
import { teachers } from './teachers.ts'
import { topics } from './topics.ts'

/** What the editors say before an article, and what they set beside it to listen to. */
const notes: Record<number, { digest?: string, music?: string }> = {
  11: { digest: '<p>先把那四个数字存进手机。夜里用得上的时候，没有工夫翻文章。</p>' },
  4: { digest: '<p>方后的小字，占了原文的一大半。周老师从“啜热稀粥”四个字讲起。</p>', music: 'morning-mist' },
  12: { digest: '<p>请先写下你认为的“一证”，再往下读。</p>' },
}

/** The kinds of entries, as articles number them. */
const knowledgeTypes: Record<Kind, number> = { 1: 5, 2: 3, 3: 4, 4: 2, 5: 6, 6: 7 }

/** How entries of the knowledge base begin, by their names. Herbs and made-up medicines follow the Pharmacopoeia, points GB/T 12346. */
const knowledge = {
  陈皮: { kind: 2, content: '<p>苦、辛，温。归肺、脾经。</p><p>理气健脾，燥湿化痰。用于脘腹胀满，食少吐泻，咳嗽痰多。</p>' },
  枸杞子: { kind: 2, content: '<p>甘，平。归肝、肾经。</p><p>滋补肝肾，益精明目。正在吃华法林的人，先问医生。</p>' },
  薏苡仁: { kind: 2, content: '<p>甘、淡，凉。归脾、胃、肺经。</p><p>利水渗湿，健脾止泻。孕妇慎用。</p>' },
  桂枝: { kind: 2, content: '<p>辛、甘，温。归心、肺、膀胱经。</p><p>发汗解肌，温通经脉，助阳化气，平冲降气。孕妇慎用。</p>' },
  桂枝汤: { kind: 3, content: '<p>桂枝、芍药、甘草、生姜、大枣。</p><p>出自《伤寒论》，治太阳中风，发热，汗出，恶风。脉浮紧、发热、汗不出的，不可与之。</p>' },
  六味地黄丸: { kind: 1, content: '<p>熟地黄、酒萸肉、牡丹皮、山药、茯苓、泽泻。</p><p>滋阴补肾。用于肾阴亏损，头晕耳鸣，腰膝酸软。</p>' },
  足三里: { kind: 6, content: '<p>足阳明胃经的第三十六个穴。</p><p>在小腿外侧，犊鼻下3寸，犊鼻与解溪的连线上。</p>' },
} satisfies Record<string, { kind: Kind, content: string }>

/** What articles speak of. */
const mentions: Record<number, { entries?: (keyof typeof knowledge)[], books?: string[] }> = {
  24: { entries: ['薏苡仁'] },
  2: { entries: ['陈皮'], books: ['本草纲目'] },
  13: { entries: ['枸杞子'] },
  4: { entries: ['桂枝', '桂枝汤'], books: ['伤寒论', '金匮要略', '汤头歌诀'] },
  12: { entries: ['桂枝汤'], books: ['伤寒论'] },
  6: { entries: ['足三里'], books: ['黄帝内经灵枢'] },
  18: { entries: ['六味地黄丸'] },
}

/**
 * Groups the entries that an article mentions under the list names that kinds gives them. Article
 * 4 mentions 桂枝 of kind 2 and 桂枝汤 of kind 3, so each goes under the list name of its own kind. An
 * article without mentions gives an empty object, and spreading that into a response adds no
 * fields.
 */
function entriesFor(id: number) {
  const lists: Record<string, object[]> = {}
  for (const title of mentions[id]?.entries ?? []) {
    const { kind, content } = knowledge[title]
    // Within the loop, id and name are property names to write under, not values. This id hides
    // the article's id, which the loop's head has already used.
    const { list, id, name } = kinds[kind]
    // Copies what the list holds so far, so a second entry of the same kind joins the first
    // instead of replacing it. 陈皮 has kind 2 and is sent with knowledgeType 3.
    lists[list] = [...lists[list] ?? [], { [id]: entryNamed(title, kind).id, [name]: title, knowledgeType: knowledgeTypes[kind], content }]
  }
  return lists
}

/** A lesson by the same teacher that anybody may watch. */
function freeLessonsBy(author: string) {
  // The inner steps stay within this callback because each lesson must carry the id of its course.
  // Teacher and author are matched by their exact names, and an author without a course gives an
  // empty list.
  return courses.filter(({ teacher }) => teacher === author).flatMap(course => materialsOf(course)
    .flatMap(({ items }) => items)
    .filter(({ isFree, type }) => isFree && type === 'video')
    .map(({ id, title: materialName }) => ({ id, courseId: course.id, materialName, logo: picture(materialName, 216, 162) })))
}

function findArticle(id: unknown): Article {
  // Request ids may be text, so '4' has to become 4 before the strict comparison. A missing id
  // becomes NaN, which equals nothing and ends in the refusal below. The class notice is added
  // here because it opens like an article but isn't taken from the list.
  const article = [...articles, classNotice].find(article => article.id === Number(id))
  if (!article)
    throw new Refusal(1001, '这篇文章已经不在了')
  return article
}

function toArticle({ id, title, author, content, photo, daysAgo }: Article, learner: Learner) {
  // Both stay undefined for an article without notes. Article 4 has music, so its audioUrl is
  // /sample/media/morning-mist.mp3, while article 11 has only a digest and gets no audioUrl.
  const { digest, music } = notes[id] ?? {}
  const holding = topics.filter(topic => topic.articles.includes(id))
  // The first topic that holds the article stands for it in the single special fields, while
  // listSpecial names them all. An article in no topic leaves own undefined, hence the optional
  // access below.
  const [own] = holding
  return {
    articleid: id,
    title,
    authornames: author,
    formatPublishTime: dayText(daysAgo),
    digest,
    content,
    photo,
    audioUrl: music && `/sample/media/${music}.mp3`,
    editornames: '李佳宁',
    proofnames: '韩松',
    copyright: '青穹中医编辑部',
    copyrightNotice: '文章供学习参考，不能代替医生的诊断。',
    teacherList: teachers.filter(({ name }) => name === author).map(({ photo: headPortrait, id, name, position, motto }) => ({ id, name, position, motto, headPortrait })),
    listSpecial: holding.map(({ id: specialId, title: specialName }) => ({ specialId, specialName, logo: picture(specialName, 128, 128), countCollect: reactionsTo(4, specialId, learner).countCollect })),
    specialId: own?.id,
    specialName: own?.title,
    isSpecialCollect: own && reactionsTo(4, own.id, learner).isCollect,
    listArticleCourseFree: freeLessonsBy(author).slice(0, 1),
    readId: id * 1000,
    ...reactionsTo(0, id, learner),
  }
}

function findTopic(specialId: unknown) {
  const topic = topics.find(({ id }) => id === Number(specialId))
  if (!topic)
    throw new Refusal(1001, '这个专题已经不在了')
  return topic
}

/**
 * Gives episodes the contentid and contenttype that article rows have too, so that both can share
 * one list: 5 marks audio, 0 an article.
 */
function audioOf(specialId: unknown) {
  return findTopic(specialId).audio.map(episodeOf).map(episode => ({ ...episode, contentid: episode.audioId, contenttype: 5, countView: episode.formatCountView }))
}

function articlesOf(specialId: unknown) {
  // One article id that can't be found refuses the whole topic, since findArticle throws from
  // within the map.
  return findTopic(specialId).articles.map(findArticle).map(({ id, title, author, photo, daysAgo, countView }) =>
    ({ contentid: id, contenttype: 0, title, photo, authorNames: author, countView: countText(countView), formatPublishTime: dayText(daysAgo) }))
}

export default {
  '/api/article/getArticleDetail': ({ articleId }, learner) => {
    // Looked up before the visit is noted, so an unknown id leaves no trace in the history.
    const article = findArticle(articleId)
    const { id, title, photo } = article
    // Flag 0 marks an article in the history. Without a token nothing is remembered, but the
    // article is still answered.
    noteVisit(learner, { flag: 0, id, title, photo })
    return toArticle(article, learner)
  },
  '/api/article/getArticleRelated': ({ articleId }) => {
    // Books come in the order of the library, by readers, not in that of mentions: article 4 gets
    // 伤寒论, 汤头歌诀, then 金匮要略. Titles must equal bookName exactly to be found.
    const { id, category } = findArticle(articleId)
    return {
      ...entriesFor(id),
      listArticle: articles.filter(article => article.category === category && article.id !== id).slice(0, 3).map(({ id: articleid, title, author: authornames, countView }) => ({ articleid, title, authornames, countView: countText(countView) })),
      listBook: books.filter(({ bookName }) => mentions[id]?.books?.includes(bookName))
        .map(({ id: bookId, photo, bookName, author, pointNum }) => ({ bookId, photo, bookName, author, pointNum: countText(pointNum) })),
    }
  },
  '/api/lectures/articleBottomAd': () => ({
    banners: [{ id: 22, title: '看懂舌头，从早上刷牙前开始', img: picture('舌头', 686, 200, '看懂舌头\n\n从早上刷牙前开始'), ...inApp(1, 4) }],
  }),
  '/api/resourceSummary/dealIsEarnest': () => null,

  '/api/special/getSpecialDetail': ({ specialId }, learner) => {
    const { id, photo, description } = findTopic(specialId)
    return { specialId: id, photo, description, ...reactionsTo(4, id, learner) }
  },
  // a topic without articles has its audio in the other list
  '/api/special/getSpecialArticleAndAudioList': ({ specialId, ...page }) => {
    // Articles stand before audio and paging runs over the joined list, so a page may hold the end
    // of one and the beginning of the other.
    const found = articlesOf(specialId)
    return paged(found.length ? [...found, ...audioOf(specialId)] : [], page)
  },
  '/api/special/getSpecialAudioList': ({ specialId, ...page }) => paged(audioOf(specialId), page),
} satisfies Endpoints
