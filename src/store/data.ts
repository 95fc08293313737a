import type { ServerEntry } from '@/common/server'
import type { HttpFailure } from '@/platform/http'
import { noConsent } from '@/common/http.interceptor'
import { server } from '@/common/server'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '.'

export type UsageRecord = Record<string, unknown>

interface Recording {
  send: ServerEntry
  label: string
  /** What the recorder writes into the record, over what the screen gave. */
  adds?: (record: UsageRecord) => UsageRecord
  /** What it keeps of the reply, for later records of the same pair. */
  keeps?: (record: UsageRecord, reply: any) => void
}

const fromApp = () => ({ dataSource: 1 })

const recordings = {
  userLoginRecord: {
    send: 'userLoginRecord',
    label: '数据采集报错1',
    keeps: (_, reply) => store.$uStore('userLoginRecordId', reply?.id ?? null),
  },
  appStartPath: { send: 'appStartPath', label: '数据采集报错2' },
  contentCollectionRecord: { send: 'contentCollectionRecord', label: '数据采集报错4' },
  contentShareRecord: { send: 'contentShareRecord', label: '数据采集报错5' },
  userLikeRecord: { send: 'userLikeRecord', label: '数据采集报错8' },
  userOrderRecord: { send: 'userOrderRecord', label: '数据采集报错10', adds: fromApp },
  userOrderPayRecord: { send: 'userOrderPayRecord', label: '数据采集报错11', adds: fromApp },
  courseMaterialRecord: {
    send: 'courseMaterialRecord',
    label: '数据采集报错13',
    adds: ({ type }) => type === 1 || type === 3 ? { dataSource: 1, playTime: getStorage('playTime') ?? null } : { dataSource: 1 },
    keeps: ({ type }, reply) => keepListeningRecord(type as number, reply),
  },
  courseFreeViewRecord: {
    send: 'courseFreeViewRecord',
    label: '数据采集报错14',
    adds: fromApp,
    keeps: (record, reply) => setStorage('courseFreeViewRecordId', 'id' in record ? null : reply?.id),
  },
  moduleRecord: {
    send: 'moduleRecord',
    label: '数据采集报错16',
    keeps: ({ type }, reply) => type === 0 && setStorage('moduleRecordId', reply?.id),
  },
  popularityRecord: {
    send: 'popularityRecord',
    label: '数据采集报错17',
    adds: fromApp,
    keeps: ({ type }, reply) => type === 0 && setStorage('popularityRecordId', reply?.id),
  },
  userCommentFavourRecord: { send: 'userCommentFavourRecord', label: '数据采集报错18' },
  cateRecord: { send: 'cateRecord', label: '数据采集报错19' },
} satisfies Record<string, Recording>

function keepListeningRecord(type: number, reply: any) {
  store.$uStore('courseMaterialRecordAudioType', type)
  const isOpen = type <= 2
  setStorage('courseMaterialRecordId', isOpen ? reply?.id : null)
  setStorage('palyPauseId', isOpen ? reply?.palyPauseId : null)
  setStorage('playStartTime', isOpen ? reply?.playStartTime : null)
  if (type !== 1)
    setStorage('playTime', isOpen ? reply?.playTime : null)
}

async function send({ send, label, adds, keeps }: Recording, record: UsageRecord) {
  try {
    const sent = { ...record, ...adds?.(record) }
    const reply = await server[send](sent)
    keeps?.(sent, reply)
  }
  catch (error) {
    const { errMsg } = error as HttpFailure
    if (errMsg !== noConsent) {
      console.warn(label)
      console.warn(errMsg)
    }
  }
}

type Recorder = Record<keyof typeof recordings, (record: UsageRecord) => void>

/** Hands usage records to the data server. Nobody waits for them, and nobody is told when one is lost. */
export const $anchor = Object.fromEntries(Object.entries(recordings as Record<string, Recording>).map(
  ([name, recording]) => [name, (record: UsageRecord) => void send(recording, record)],
)) as Recorder
