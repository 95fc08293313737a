import type { Id } from '@/common/contents'
import type { ChatAccount } from '@/platform/live-chat'

interface Watcher { token: string, sessionId: Id }

declare module '@/common/server' {
  interface Operations {
    queryOnlineCount: [Watcher, { liveStatus: number, onlineCount: number } | null]
    recordHeartbeat: [Watcher & { courseId?: Id }, unknown]
    queryLiveDetail: [Watcher & { courseId?: Id }, { replayUrl?: string | null } | null]
    queryUserSig: [{ token: string }, ChatAccount]
  }
}
