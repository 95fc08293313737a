import type { ViewedDay } from './join-days'
import type { PageReply } from '@/common/reply'

declare module '@/common/server' {
  interface Operations {
    getBrowseRecordPage: [{ token: string, pageNo: number, pageSize: number }, PageReply<ViewedDay>]
  }
}
