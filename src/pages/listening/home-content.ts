import type { PromotionItem } from '@/common/promotion'
import type { PageReply } from '@/common/reply'
import type { HttpFailure } from '@/platform/http'
import { ref, shallowReactive } from 'vue'
import { server } from '@/common/server'
import { getAppVersion } from '@/platform/launch'
import { trackEvent } from '@/platform/statistics'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { fetchAppKey } from '@/store/launch'

export interface CourseType { type: number, courseImg: string, name?: string }
export interface HomeArticle { businessId: number, title: string, type: number, countView: string, formatPublishTime: string, photo: string }
export interface HomeBook { bookId: number, photo: string, bookName: string, rank: number, author: string, pointNum: string }
export interface HomeAlbum { audioId: number, title: string, description: string, formatCountView: string, countChapter: number, formatPublishTime: string, photo: string }

interface HomeContent {
  urlList: PromotionItem[]
  courseTypeList: CourseType[]
  articleList: HomeArticle[]
  bookList: HomeBook[]
  findList: HomeAlbum[]
  background: string
}

const isKeyEnded = ({ data }: HttpFailure) => [526, 520].includes(data?.code)

/** What the home tab shows. At first that is what it showed last; each block keeps what it has until its own reply is here. */
export function useHomeContent() {
  const kept = getStorage<HomeContent>('homeContent')
  const content = shallowReactive<HomeContent>({ urlList: [], courseTypeList: [], articleList: [], bookList: [], findList: [], background: '', ...kept })
  const isLoaded = ref(Boolean(kept))
  const isFailed = ref(false)

  async function fetchBlocks() {
    const { vuex_appkey: appKey, token } = store
    const version = await getAppVersion()
    await server.homeKongListV2({ version: version.replaceAll('.', '') })
    const fill = <T>(call: Promise<T>, show: (reply: T) => void) => call.then(show).catch(() => {})
    await Promise.all([
      fill(server.getBgImg<{ bgImg?: string } | null>({ bgType: 1 }), reply => content.background = reply?.bgImg ?? ''),
      server.bannerList<{ banners: PromotionItem[] }>({ appKey, requestSource: 'APP' }).then(
        reply => content.urlList = reply.banners,
        failure => isKeyEnded(failure) && Promise.reject(failure),
      ),
      fill(server.getGoodArticlePage<PageReply<HomeArticle>>({ pageNo: 1, pageSize: 10, token }), (reply) => {
        trackEvent('good_article_upcallback', '1')
        content.articleList = reply.records
      }),
      // the server counts on being asked, though no block shows it
      fill(server.getAd({ appKey, requestSource: 'APP' }), () => {}),
      fill(server.editorRecommend<HomeBook[]>({ requestSource: 'APP' }), reply => content.bookList = reply),
      fill(server.getAudioUnionList<PageReply<HomeAlbum>>({ pageNo: 1, pageSize: 10, cateId: '' }), reply => content.findList = reply.records),
      fill(server.getCourseByType<CourseType[]>(), reply => content.courseTypeList = reply),
    ])
  }

  async function load() {
    isFailed.value = false
    try {
      if (!store.vuex_appkey)
        await fetchAppKey()
      await fetchBlocks().catch(async (failure: HttpFailure) => {
        // the key ran out meanwhile: one new key, one more try
        if (!isKeyEnded(failure))
          throw failure
        await fetchAppKey()
        await fetchBlocks()
      })
      isLoaded.value = true
      setStorage('homeContent', content)
    }
    catch {
      isFailed.value = true
    }
  }

  return { content, isLoaded, isFailed, load }
}
