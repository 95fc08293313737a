import type { Id } from '@/common/contents'

declare module '@/common/server' {
  interface Operations {
    deleteUserAddress: [{ token: string, id: Id }, unknown]
  }
}
