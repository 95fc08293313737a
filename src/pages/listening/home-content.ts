import type { PromotionItem } from '@/common/promotion'
import type { PageReply } from '@/common/reply'
import type { HttpFailure } from '@/platform/http'
import { ref, shallowRef } from 'vue'
import { server } from '@/common/server'
import { getAppVersion } from '@/platform/launch'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { fetchAppKey } from '@/store/launch'

export interface Banner extends PromotionItem { subtitle?: string }
export interface CourseType { type: number, courseImg: string, name?: string }
export interface HomeArticle { businessId: number, title: string, type: number, countView: string, formatPublishTime: string, photo: string }
export interface HomeBook { bookId: number, photo: string, bookName: string, rank: number, author: string, pointNum: string }
export interface HomeAlbum { audioId: number, title: string, description: string, formatCountView: string, countChapter: number, formatPublishTime: string, photo: string }

/** What the home tab shows. Each block keeps what it has until its own reply is here. */
export function useHomeContent() {
  const urlList = shallowRef<Banner[]>([])
  const courseTypeList = shallowRef<CourseType[]>([])
  const articleList = shallowRef<HomeArticle[]>([])
  const bookList = shallowRef<HomeBook[]>([])
  const findList = shallowRef<HomeAlbum[]>([])
  const background = ref('')
  const isFailed = ref(false)

  async function fetchBlocks() {
    const { vuex_appkey: appKey, token } = store
    const version = await getAppVersion()
    await server.homeKongListV2({ version: version.replaceAll('.', '') })
    const fill = <T>(call: Promise<T>, show: (reply: T) => void) => call.then(show).catch(() => {})
    const banners = server.bannerList<{ banners: Banner[] }>({ appKey, requestSource: 'APP' })
    await Promise.all([
      fill(server.getBgImg<{ bgImg?: string } | null>({ bgType: 1 }), reply => background.value = reply?.bgImg ?? ''),
      banners.then(reply => urlList.value = reply.banners),
      fill(server.getGoodArticlePage<PageReply<HomeArticle>>({ pageNo: 1, pageSize: 10, token }), reply => articleList.value = reply.records),
      fill(server.editorRecommend<HomeBook[]>({ requestSource: 'APP' }), reply => bookList.value = reply),
      fill(server.getAudioUnionList<PageReply<HomeAlbum>>({ pageNo: 1, pageSize: 10, cateId: '' }), reply => findList.value = reply.records),
      fill(server.getCourseByType<CourseType[]>(), reply => courseTypeList.value = reply),
    ])
  }

  async function load() {
    isFailed.value = false
    try {
      if (!store.vuex_appkey)
        await fetchAppKey()
      await fetchBlocks().catch(async (failure: HttpFailure) => {
        // the key ran out meanwhile: one new key, one more try
        if (![526, 520].includes(failure.data?.code))
          throw failure
        await fetchAppKey()
        await fetchBlocks()
      })
    }
    catch {
      isFailed.value = !urlList.value.length
    }
  }

  return { urlList, courseTypeList, articleList, bookList, findList, background, isFailed, load }
}

/** The recommended articles that were opened before; the article list marks the same ones. */
export function useReadMarks() {
  const haoWenIndex = ref(getStorage<number[]>('haoWenIndex') || [])
  function markRead(id: number) {
    if (haoWenIndex.value.includes(id))
      return
    haoWenIndex.value.push(id)
    setStorage('haoWenIndex', haoWenIndex.value)
  }
  return { haoWenIndex, markRead }
}
