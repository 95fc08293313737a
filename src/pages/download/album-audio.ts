import type { Id } from '@/common/contents'
import type { NewDownload } from '@/store/downloads'

/** An audio of an album. Servers name its id and its address in different ways. */
export interface AlbumAudio extends Partial<Record<'audioId' | 'audioid' | 'id' | 'videoAudioId', Id | null>>, Partial<Record<'aliUrl' | 'url' | 'downloadUrl', string | null>> {
  title: string
  duration?: string
  durationTime?: Id
  logo?: string
}

/** What earlier versions call the file of an album's audio. */
export function nameFile(url: string, id: Id): string {
  const part = url.split(/[?#]/)[0]!.split('/').at(-1)!
  return decode(part).replace(/[\\/:*?"<>|]/g, '_').trim() || `${id}.mp3`
}

function decode(part: string) {
  try {
    return decodeURIComponent(part)
  }
  catch {
    return part
  }
}

export function toDownload(audio: AlbumAudio): NewDownload {
  const { audioId, audioid, id, videoAudioId, aliUrl, url, downloadUrl, title, duration, durationTime, logo } = audio
  const ownId = audioId || audioid || id || videoAudioId
  const address = aliUrl || url || downloadUrl || ''
  return { type: 0, videoAudioId: ownId, url: address, name: nameFile(address, ownId ?? ''), title, duration, durationTime, photo: logo, endTime: 0, materialId: 0 }
}
