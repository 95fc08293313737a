import { request } from '@/platform/http'
import { toSecure } from '@/platform/secure'

/** The number of a live stream's newest piece, by its list or that of its first quality. 0 while there is none. */
export async function findNewestPiece(address: string): Promise<number> {
  const url = toSecure(address)
  // what is no list may have no end
  const reply = url.includes('.m3u8') ? await request({ method: 'GET', url }).catch(() => undefined) : undefined
  const list = String(reply?.data)
  const quality = /^#EXT-X-STREAM-INF.*\s+(.+)/m.exec(list)?.[1]
  if (quality)
    return findNewestPiece(new URL(quality, new URL(url, location.href)).href)
  const pieces = list.split('#EXTINF').length - 1
  return pieces && pieces + Number(/MEDIA-SEQUENCE:(\d+)/.exec(list)?.[1] ?? 0)
}
