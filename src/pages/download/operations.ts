import type { AlbumAudio } from './album-audio'

declare module '@/common/server' {
  interface Operations {
    getAlbumAudioList: [{ audioId: string }, AlbumAudio[] | null]
  }
}
