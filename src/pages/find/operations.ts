import type { Article } from './article.vue'
import type { AudioAlbum, Episode } from './audio-album-detail.vue'
import type { AudioDetail } from './audio-detail.vue'
import type { AudioTrack } from './audio-list'
import type { ListedArticle, ListedTopic, PageOf, PageOfCategory, RecommendedItem } from './feed-lists'
import type { Topic, TopicItem } from './find-detail-tab.vue'
import type { RelatedContent } from './related-content.vue'
import type { SouSouItem } from './sou-detail.vue'
import type { Category } from '@/common/categories'
import type { Id } from '@/common/contents'
import type { PromotionItem } from '@/common/promotion'
import type { PageReply } from '@/common/reply'
import type { Mark } from '@/common/taps'

interface Marking { token: string, conId: Id, conType: Id, status: Mark }

interface TopicPage { specialId: Id, pageNo?: number, pageSize: number }

declare module '@/common/server' {
  interface Operations {
    dealCollect: [Marking, { isCollect?: Mark, totalCollect?: number } | null]
    dealFavour: [Marking, { isFavour?: Mark, totalFavour?: number } | null]

    getAudioUnionDetail: [{ audioId: Id, token: string }, AudioAlbum | null]
    getSoloAudioDetail: [{ audioId: Id, token: string, appKey: string }, AudioDetail | null]
    /** The audios of an album, or one that stands alone. */
    getSoloAudioList: [{ audioId: Id, pageNo?: number, pageSize: number }, PageReply<Episode>]

    // articles
    getArticleDetail: [{ articleId: Id, token: string, appkey: string, openType: string }, Article | null]
    getArticleRelated: [{ articleId: Id, token: string }, RelatedContent | null]
    articleBottomAd: [{ appKey: string, requestSource: string }, { banners?: PromotionItem[] | null } | null]
    /** Gives the key that names who shared. */
    shareRecordArticle: [{ courseId: number, token: string, conId: Id }, string]
    /** The article is being read, not just looked into. */
    dealIsEarnest: [{ token: string, readId: Id, flag: number }, unknown]
    articleViewRecord: [object, { id: Id } | null]

    // topics
    getSpecialDetail: [{ specialId: Id, token: string, appKey: string }, Topic | null]
    getSpecialArticleAndAudioList: [TopicPage, PageReply<TopicItem>]
    getSpecialAudioList: [TopicPage, PageReply<TopicItem & AudioTrack>]

    // the feed
    getRecommendList: [PageOf, PageReply<RecommendedItem>]
    getSpecialCateList: [undefined, Category[] | null]
    getSpecialList: [PageOfCategory, PageReply<ListedTopic>]
    getArticleCateList: [undefined, Category[] | null]
    getArticleList: [PageOfCategory, PageReply<ListedArticle>]

    getSouSouDetail: [{ itemId: Id, title?: string, token: string }, SouSouItem | null]
  }
}
