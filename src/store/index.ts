import type { ListOrigin } from './next-track'
import type { AudioListEntry } from '@/common/contents'
import { createPinia, defineStore } from 'pinia'
import { toRef } from 'vue'
import { config } from '@/config'
import { getStorage, setStorage } from '@/platform/storage'

export interface UserBaseInfo { userId: number | string, alias: string, face: string, phone: string }

/** The profile, as far as many pages read it. */
export interface UserInfo {
  face: string
  alias?: string
  isVip?: number
  isSecretVip?: number
  [field: string]: any
}

export interface PlayInfo {
  title: string
  singer: string
  coverImgUrl: string
  id: string | number
  url: string
  /** Length and position, as texts and in seconds. */
  duration: string
  current: string
  duration_value: number
  current_value: number
}

/** The cohort task that the next lesson played completes. */
export interface TaskData {
  conId: string | number
  conType: string | number
  courseId: string | number
  materialId: string | number
  trainingCampId: string | number
  trainingCampContentId: string | number
  trainingCampTaskId: string | number
  weekId?: string | number | null
  taskEnterTime?: string
}

/** A download of an earlier version, as its own list describes it. */
export interface LegacyDownload {
  /** Empty outside a course, as `unionId` is outside an album. */
  courseId: string | number
  unionId: string | number
  videoAudioId: string | number
  /** 0 audio, 1 video. */
  type: number
  /** 1 once it was finished. */
  status: number
  /** The address it came from. */
  id: string
  /** The file of an audio. */
  name?: string
  title: string
  duration?: string
  photo?: string
}

/** The fields that are kept across launches, together under the storage key "lifeData". */
const kept = ['vuex_appkey', 'token', 'userBaseInfo', 'vuex_userInfo', 'audio', 'playinfo', 'paused']

interface LifeData {
  vuex_appkey?: string
  token?: string
  userBaseInfo?: UserBaseInfo | ''
  vuex_userInfo?: UserInfo | ''
}

export function emptyTask(): TaskData {
  return { conId: '', conType: '', courseId: '', materialId: '', trainingCampId: '', trainingCampContentId: '', trainingCampTaskId: '' }
}

type Timer = ReturnType<typeof setTimeout> | null

function createState() {
  const life = getStorage<LifeData>('lifeData') ?? {}
  const list = <T = any>(key: string) => {
    const value = getStorage<T[]>(key)
    return Array.isArray(value) ? value : []
  }
  return {
    // servers and identity of the app
    shareCourseUrl: config.courseUrl,
    courseUrl: config.courseUrl,
    baseUrl: config.userUrl,
    dataUrl: config.dataUrl,
    wxUrl: config.wxUrl,
    vuex_share_url: config.shareUrl,
    callAppProtocol: config.callAppProtocol,
    callAppPackage: config.callAppPackage,
    vuex_version: '2.0.0',
    vuex_appkey: life.vuex_appkey || '',
    vuex_sign: config.signingSalt,
    isNetwork: true,
    /** The warning about playing off Wi-Fi is armed. */
    isWifi: true,
    isCheckUpdate: true,
    deviceMac: '',
    vuex_uuid: '',
    vuex_imei: '',
    vuex_openAppSendCoin: false,
    openAppSendCoinTime: '',
    isDealCompensation: false,

    // sign-in; an empty text means signed out
    token: life.token || '',
    userBaseInfo: (life.userBaseInfo || '') as UserBaseInfo | '',
    vuex_userInfo: (life.vuex_userInfo || '') as UserInfo | '',
    userYearCard: {} as { expirationDate?: string, roleType?: number },
    userLoginRecordId: null as number | string | null,
    /** A guest touched something that needs an account; the app offers to sign in. */
    isSignInAsked: false,

    // playback
    audio: null as PlayInfo | null,
    playinfo: { title: '', singer: '', coverImgUrl: '', id: '', duration: '', url: '', current: '00.00', duration_value: 0, current_value: 0 } as PlayInfo,
    playObj: { i: -1, j: -1, k: -1, isCate: false, cateid: -1, id: '', title: '', conType: '', materialId: '', isAudioListPlay: false, audioCourseIndex: 0 } as Record<string, any>,
    paused: true,
    /** 0 plays the list round, 1 one track. */
    playType: 0,
    timestampData: { index: 0, time: 0, date: '00:00' },
    time: null as Timer,
    playReadTimer: null as Timer,
    vuex_audioList: [] as any[],
    audioOrigin: { audioType: 0 } as ListOrigin,
    vuex_auditionList: [] as any[],
    courseAudioList: [] as AudioListEntry[],
    vuexCourseList: [] as any[],
    courseCatalogue: [] as any[],
    /** The course that is open. */
    course: {} as { courseId?: number | string },
    auditionItem: {} as Record<string, any>,
    /** 0 a course lesson, 1 the audition list, 3 a single or downloaded track, 9 an album or free trial. */
    vuex_auditionType: null as number | null,
    isCourseDesc: false,
    /** What plays was started by a course player, not from an audio list. */
    isNvueAudio: false,
    isSishu: false,
    audioPlayHref: '',
    audioSort: 0,
    beisuNumber: 1,
    broadcastHistoryList: list('broadcastHistoryList'),
    vuex_playIndex: -1,
    vuex_videoData: null as Record<string, any> | null,
    vuex_cateId: null as number | null,

    // learning records and tasks
    taskData: emptyTask(),
    taskEndFlag: false,
    courseMaterialRecordAudioType: 3,

    // advertisements: the ids not to show again, and whether this run may still show one
    vuex_advertisement: list<number>('vuex_advertisement'),
    vuex_advertisement_course: list<number>('vuex_advertisement_course'),
    vuex_advertisement_vurivi: list<number>('vuex_advertisement_vurivi'),
    vuex_advertisement_book: list<number>('vuex_advertisement_book'),
    vuexIsAdvertisement: true,
    vuexIsAdvertisementCourse: true,
    vuexIsAdvertisementVurivi: true,
    vuexIsAdvertisementBook: true,
    /** Chosen from the open-screen advertisement, opened by the home tab. */
    advertisementUrl: '',

    // sharing, collections, orders and reading
    shareTitle: '',
    shareSummary: '',
    shareHref: '',
    /** A page that wants its shares counted writes what is shared here, just before it opens the share sheet, which takes it out. */
    shareData: null as Record<string, any> | null,
    vuex_isShare: 0,
    souCollectionList: [] as any[],
    articleCollectionList: [] as any[],
    moNoAudioCollectionList: [] as any[],
    specialCollectionList: [] as any[],
    audioCollectionList: [] as any[],
    secretKey: '',
    isPayShow: false,
    isPurchaseBrowsing: false,
    listeningTime: null as string | null,
    secretNum: 0,
    /** The text size that articles are read in: 0 small, 1 medium, 2 large. */
    fontNum: getStorage<number>('fontSizeType') || 0,

    // downloads of earlier versions
    downData: [] as any[],
    /** The finished ones, until they are taken over after signing in. */
    downDataAll: list<LegacyDownload>('downDataAll').filter(({ courseId, status }) => courseId && status === 1),
    isDown: 0,
    videoDown: {} as Record<string, any>,
    targetURL: '',
    isLoadChangCallback: true,
  }
}

export type State = ReturnType<typeof createState>

const useStore = defineStore('app', {
  state: createState,
  actions: {
    /** Sets a field, or one of its members ("playinfo.current"), and keeps the fields that outlive a launch. */
    $uStore<Name extends string>(name: Name, value: Name extends keyof State ? State[Name] : unknown) {
      const [field, ...members] = name.split('.') as [string, ...string[]]
      const last = members.pop()
      const state = this.$state as Record<string, any>
      if (last === undefined)
        state[field] = value
      else
        members.reduce((record, member) => record[member], state[field])[last] = value
      if (!(field in this))
        Object.assign(this, { [field]: toRef(state, field) })
      // the next learner does not inherit the last one's membership
      if (field === 'token')
        this.userYearCard = {}
      if (kept.includes(field))
        setStorage('lifeData', { ...getStorage<LifeData>('lifeData'), [field]: state[field] })
    },

    setpause(paused: boolean) {
      this.paused = paused
    },

    askSignIn() {
      this.isSignInAsked = true
    },
  },
})

/** The one store: it stands from start-up to the end of the run. */
export const store = useStore(createPinia())
