import { Base64, HmacSHA1 } from 'crypto-es'
import { config } from '@/config'
import { HttpFailure, request } from './http'

/** Temporary credentials for one video. They are sent only to the video service, and never stored. */
export interface PlayCredentials {
  /** The video's id at the video service. */
  vid: string
  accessKeyId: string
  accessKeySecret: string
  securityToken: string
  expireTime: string | number
  /** The region of the service that holds the video. */
  domainRegion: string
}

interface Rendition {
  Definition: string
  Format?: string
  PlayURL: string
  /** 1 if only the service's own players can play it. */
  Encrypt: number
}

// in order of preference: first what suits a phone, then smaller files, then larger ones than needed
const definitions = ['AUTO', 'HD', 'SD', 'LD', 'FD', 'OD', '2K', '4K']

export function chooseRendition(renditions: readonly Rendition[]): Rendition | undefined {
  const playable = renditions.filter(({ Encrypt }) => !Encrypt)
  return definitions.map(name => playable.find(({ Definition }) => Definition === name)).find(Boolean) ?? playable[0]
}

const escape = (text: string) => encodeURIComponent(text).replace(/[!'()*]/g, char => `%${char.charCodeAt(0).toString(16).toUpperCase()}`)

/** Signs a query with the secret, as the cloud's services require. */
export function signQuery(query: Record<string, string>, secret: string): string {
  const text = Object.keys(query).sort().map(name => `${escape(name)}=${escape(query[name]!)}`).join('&')
  return Base64.stringify(HmacSHA1(`GET&%2F&${escape(text)}`, `${secret}&`))
}

/** Asks the video service for an address at which the video can be played. */
export async function getPlayUrl(credentials: PlayCredentials): Promise<string> {
  const { renditions, result } = await getRenditions(credentials)
  const rendition = chooseRendition(renditions)
  if (!rendition)
    throw new HttpFailure(result)
  return rendition.PlayURL
}

/** Asks the video service for an address from which a film can be kept: in one file, where there is one. Undefined when all are encrypted. */
export async function getKeepUrl(credentials: PlayCredentials): Promise<string | undefined> {
  const { renditions, result } = await getRenditions(credentials)
  if (!renditions.length)
    throw new HttpFailure(result)
  const rendition = chooseRendition(renditions.filter(({ Format }) => Format === 'mp4')) ?? chooseRendition(renditions)
  return rendition?.PlayURL
}

async function getRenditions({ vid, accessKeyId, accessKeySecret, securityToken, domainRegion }: PlayCredentials) {
  const query = {
    Action: 'GetPlayInfo',
    Version: '2017-03-21',
    Format: 'JSON',
    VideoId: vid,
    Formats: 'mp4,m3u8',
    StreamType: 'video',
    AccessKeyId: accessKeyId,
    SecurityToken: securityToken,
    SignatureMethod: 'HMAC-SHA1',
    SignatureVersion: '1.0',
    SignatureNonce: `${Date.now()}${Math.random()}`,
    Timestamp: new Date().toISOString().replace(/\.\d+/, ''),
  }
  // the region comes from a reply: reduce it to plain characters, so that it cannot change the host
  const url = config.videoServiceUrl.replace('{region}', domainRegion.replace(/[^\w-]/g, ''))
  const result = await request({ method: 'GET', url, data: { ...query, Signature: signQuery(query, accessKeySecret) } })
  return { renditions: (result.data.PlayInfoList?.PlayInfo ?? []) as Rendition[], result }
}
