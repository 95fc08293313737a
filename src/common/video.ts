import type { Id } from './contents'
import { server } from './server'

/** Asks for the credentials to play a video, by its id in the course. If there are none, the player reports it. */
export function getVideoPlaySTS(videoId: Id) {
  return server.getVideoPlaySTS({ videoId }, { isDirect: true, says: 'nothing' })
}
