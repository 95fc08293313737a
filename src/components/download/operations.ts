import type { Id } from '@/common/contents'
import type { LegacyDownload } from '@/store'

declare module '@/common/server' {
  interface Operations {
    /** Tells the server what the older pages download (`dealType` 0) or delete (2). */
    dealUserDownload: [{ list: LegacyDownload[], token: string, dealType: 0 | 2, unionId?: Id, courseId?: Id, deviceId?: string }, unknown]
  }
}
