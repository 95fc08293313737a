import type { Id } from './contents'
import type { PlayCredentials } from '@/platform/video-service'
import { config } from '@/config'
import { quietPost } from './direct'

/** Asks for leave to play a video, by its id in the course. Without any, the player says so. */
export function getVideoPlaySTS(videoId: Id) {
  return quietPost<PlayCredentials>(`${config.courseUrl}/api/lectures/getVideoPlaySTS`, { videoId })
}
