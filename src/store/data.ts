import type { ServerEntry } from '@/common/server'
import type { HttpFailure } from '@/platform/http'
import { noConsent } from '@/common/http.interceptor'
import { server } from '@/common/server'
import { setStorage } from '@/platform/storage'
import { store } from '.'

export type UsageRecord = Record<string, unknown>

interface Recording {
  label: string
  /** Fields that the recorder adds to the record, replacing those of the page. */
  adds?: UsageRecord
  /** Stores values of the reply that later records need. */
  keeps?: (record: UsageRecord, reply: any) => void
}

const fromApp = { dataSource: 1 }

const recordings = {
  userLoginRecord: {
    label: '数据采集报错1',
    keeps: (_, reply) => store.$uStore('userLoginRecordId', reply?.id ?? null),
  },
  appStartPath: { label: '数据采集报错2' },
  contentCollectionRecord: { label: '数据采集报错4' },
  contentShareRecord: { label: '数据采集报错5' },
  userLikeRecord: { label: '数据采集报错8' },
  userOrderRecord: { label: '数据采集报错10', adds: fromApp },
  userOrderPayRecord: { label: '数据采集报错11', adds: fromApp },
  moduleRecord: {
    label: '数据采集报错16',
    keeps: ({ type }, reply) => type === 0 && setStorage('moduleRecordId', reply?.id),
  },
  popularityRecord: {
    label: '数据采集报错17',
    adds: fromApp,
    keeps: ({ type }, reply) => type === 0 && setStorage('popularityRecordId', reply?.id),
  },
  userCommentFavourRecord: { label: '数据采集报错18' },
  cateRecord: { label: '数据采集报错19' },
} satisfies Partial<Record<ServerEntry, Recording>>

type Operation = keyof typeof recordings

async function send(name: Operation, record: UsageRecord) {
  const { label, adds, keeps }: Recording = recordings[name]
  try {
    const sent = { ...record, ...adds }
    const reply = await server[name](sent, { says: 'nothing' })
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

/** Sends usage records to the data server. Nobody waits for them, and failures are not shown. */
export const $anchor = Object.fromEntries(Object.keys(recordings).map(
  name => [name, (record: UsageRecord) => void send(name as Operation, record)],
)) as Record<Operation, (record: UsageRecord) => void>
