export interface AlbumCategory { cateId: number, cateName: string }

declare module '@/common/server' {
  interface Operations {
    getAudioCateList: [undefined, AlbumCategory[] | null]
  }
}
