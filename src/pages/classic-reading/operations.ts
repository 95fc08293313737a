import type { Category } from '@/common/categories'

declare module '@/common/server' {
  interface Operations {
    getAudioCateList: [undefined, Category[] | null]
  }
}
