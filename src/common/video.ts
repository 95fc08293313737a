import type { Id } from './contents'
import type { VideoSource } from '@/platform/video'
import { onScopeDispose } from 'vue'
import { getNetworkState } from '@/platform/network'
import { server } from './server'

/** What was asked for ahead, by the page that expects the film. */
const expected = new Map<string, Promise<VideoSource | undefined>>()

let findLocalFilm: (videoId: Id) => Promise<VideoSource | undefined> = async () => undefined

/** The learner's downloads tell which films are on this phone. */
export function playFilmsFrom(find: typeof findLocalFilm) {
  findLocalFilm = find
}

const ask = (videoId: Id) => server.getVideoPlaySTS({ videoId }, { says: 'nothing' })

/** Finds the film on this phone, or asks for the credentials to play it, by its id in the course. If there are none, the player reports it. */
export async function getVideoPlaySTS(videoId: Id, hasFailed = false): Promise<VideoSource> {
  const early = expected.get(String(videoId))
  expected.delete(String(videoId))
  // the server still has what this phone has lost
  const isLost = hasFailed && (await getNetworkState()).isConnected
  return (isLost ? undefined : await findLocalFilm(videoId).catch(() => undefined)) ?? await early ?? ask(videoId)
}

async function findAddress(videoId: Id) {
  const [credentials, { getPlayUrl }] = await Promise.all([ask(videoId), import('@/platform/video-service')])
  return { uri: await getPlayUrl(credentials) }
}

/** A page will probably play this video once the rest of it is there. Where it plays from is found meanwhile. */
export function expectVideo(videoId: Id) {
  expected.set(String(videoId), findAddress(videoId).catch(() => undefined))
  onScopeDispose(() => expected.delete(String(videoId)))
}
