import type { Id } from '@/common/contents'
import type { Mark } from '@/common/taps'
import type ShareModal from '@/components/share/share-modal.vue'
import { computed, shallowRef, watch } from 'vue'
import { mendIdentifier } from '@/common/cipher'
import { isSame } from '@/common/contents'
import { server } from '@/common/server'
import { createToggle, isMarked } from '@/common/taps'
import { useViewRecord } from '@/components/learner/use-view-record'
import { toast } from '@/platform/dialogs'
import { onUnload, usePage } from '@/platform/pages'
import { trackEvent } from '@/platform/statistics'
import { store } from '@/store'
import { $anchor } from '@/store/data'
import { learner } from '@/store/learning/records'

/** What the servers tell of any content: what this learner thinks of it, and how many others do. */
export interface Content {
  conType: Id
  isCollect: Mark
  countCollect: number
  isFavour: Mark
  countFavour: number
}

interface Kind {
  /** The collection page's list of such content. */
  list: 'articleCollectionList' | 'specialCollectionList' | 'audioCollectionList' | 'moNoAudioCollectionList'
  /** A learner who goes on to another page has stopped viewing the content. */
  endsHidden?: boolean
  /** What the statistics service calls each tap, with the value it expects. */
  events?: { collect: string, like: string, share?: string, value: string }
}

const kinds = {
  article: { list: 'articleCollectionList', endsHidden: true, events: { collect: 'find_character_click_collect', like: 'study_article_like_message', value: '11' } },
  topic: { list: 'specialCollectionList' },
  album: { list: 'audioCollectionList', events: { collect: 'find_audio_album_collect', like: 'find_audio_album_favour', share: 'find_audio_album_collect', value: '11' } },
  audio: { list: 'moNoAudioCollectionList', endsHidden: true, events: { collect: 'find_audio_details_collect', like: 'find_audio_details_favour', share: 'find_audio_details_share', value: '1' } },
} satisfies Record<string, Kind>

interface Shown {
  /** What the page shows, once it is here. */
  content: () => Content | undefined
  id: () => Id
  /** The audio album that the content is, or belongs to. */
  albumId?: () => Id | undefined
}

/**
 * What a learner can do with the content of a page: like, collect and share it. The page has a `ShareModal` whose `ref`
 * is the `sheet`. It also records how long the content is viewed, and takes it out of the collection that it was opened
 * from once it is no longer collected.
 */
export function useContentActions(name: keyof typeof kinds, { content, id, albumId }: Shown) {
  const { list, endsHidden, events }: Kind = kinds[name]
  const { query } = usePage()
  const sheet = shallowRef<InstanceType<typeof ShareModal>>()

  const recordOf = (conType: Id) => ({ conId: id(), conType, albumId: albumId?.(), ...learner() })
  const track = (event?: string) => event && trackEvent(event, events!.value)

  /** What the page shows may have been loaded anew since the tap. */
  function tell(conId: Id, marks: Partial<Content>) {
    if (isSame(conId, id()))
      Object.assign(content() ?? {}, marks)
    return marks
  }

  const toggleCollect = createToggle('isCollect', async ({ conType, countCollect }: Content, status) => {
    const record = recordOf(conType)
    const { isCollect = status, totalCollect = countCollect } = await server.dealCollect({ token: store.token, conId: record.conId, conType, status }) ?? {}
    toast(isMarked(isCollect) ? '收藏成功' : '取消收藏')
    $anchor.contentCollectionRecord({ remark: '', ...record, status: isCollect })
    track(events?.collect)
    return tell(record.conId, { isCollect, countCollect: totalCollect })
  })

  const toggleFavour = createToggle('isFavour', async ({ conType, countFavour }: Content, status) => {
    const record = recordOf(conType)
    const { isFavour = status, totalFavour = countFavour } = await server.dealFavour({ token: store.token, conId: record.conId, conType, status }) ?? {}
    toast(isMarked(isFavour) ? '点赞成功' : '取消点赞')
    $anchor.userLikeRecord({ ...record, status: isFavour })
    track(events?.like)
    return tell(record.conId, { isFavour, countFavour: totalFavour })
  })

  function forLearner(toggle: (content: Content) => unknown) {
    if (store.token)
      return content() && toggle(content()!)
    store.askSignIn()
  }

  function shareChild() {
    store.shareData = { remark: '', ...recordOf(content()!.conType), shareType: 0 }
    track(events?.share)
    sheet.value!.openShow(true)
  }

  const openView = useViewRecord(() => content() && { remark: '', ...recordOf(content()!.conType) }, { endsHidden })
  watch(content, openView)
  usePruning(list, { content, id })

  return {
    sheet,
    content: computed(content),
    /** Learners who come from a shared link have no such buttons. An address that doesn't say so is a shared one, but for articles. */
    hasBar: Number(query.isShare ?? (name === 'article' ? 0 : 1)) === 0,
    dealCollect: () => forLearner(toggleCollect),
    dealFavour: () => forLearner(toggleFavour),
    shareChild,
  }
}

/** Takes the content out of the collection that its page was opened from, once the learner has it there no longer. */
export function usePruning(list: Kind['list'], { content, id }: { content: () => Pick<Content, 'isCollect'> | undefined, id: () => Id }) {
  const { query } = usePage()
  /** More than one where an album has played on. */
  const takenBack = new Set<string>()
  watch(() => content()?.isCollect, (mark) => {
    if (mark !== undefined)
      takenBack[isMarked(mark) ? 'delete' : 'add'](String(id()))
  }, { immediate: true })
  onUnload(() => {
    if (query.isCollection && takenBack.size)
      store.$uStore(list, store[list].filter(row => !takenBack.has(String(row.conId))))
  })
}

export type ContentActions = ReturnType<typeof useContentActions>

/** The identifier in a page's query, for a link to share: as it came, escaped once. */
export function sharedIdentifier(value = '') {
  return encodeURIComponent(mendIdentifier(value))
}
