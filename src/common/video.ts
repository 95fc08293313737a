import type { Id } from './contents'
import type { PlayCredentials } from '@/platform/video-service'
import { onScopeDispose } from 'vue'
import { server } from './server'

/** What was asked for ahead, by the page that expects the film. */
const expected = new Map<string, Promise<PlayCredentials | undefined>>()

const ask = (videoId: Id) => server.getVideoPlaySTS({ videoId }, { isDirect: true, says: 'nothing' })

/** Asks for the credentials to play a video, by its id in the course. If there are none, the player reports it. */
export async function getVideoPlaySTS(videoId: Id) {
  const early = expected.get(String(videoId))
  expected.delete(String(videoId))
  return await early ?? ask(videoId)
}

/** A page will probably play this video once the rest of it is there. */
export function expectVideo(videoId: Id) {
  expected.set(String(videoId), ask(videoId).catch(() => undefined))
  onScopeDispose(() => expected.delete(String(videoId)))
}
