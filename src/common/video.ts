import type { Id } from './contents'
import { server } from './server'

/** Asks for leave to play a video, by its id in the course. Without any, the player says so. */
export function getVideoPlaySTS(videoId: Id) {
  return server.getVideoPlaySTS({ videoId }, { isDirect: true, says: 'nothing' })
}
