import { Base64, HmacSHA1 } from 'crypto-es'
import { config } from '@/config'
import { HttpFailure, request } from './http'

/** Leave to play one video for a while. It is shown to the video service, and kept nowhere. */
export interface PlayCredentials {
  /** The video service's own name of the video. */
  vid: string
  accessKeyId: string
  accessKeySecret: string
  securityToken: string
  expireTime: string | number
  /** The region of the service that holds the video. */
  domainRegion: string
}

export interface Rendition {
  Definition: string
  PlayURL: string
  /** 1 for what only the service's own players can decipher. */
  Encrypt: number
}

// enough for a phone's window, then what loads faster, then what is larger than it need be
const definitions = ['AUTO', 'HD', 'SD', 'LD', 'FD', 'OD', '2K', '4K']

export function chooseRendition(renditions: readonly Rendition[]): Rendition | undefined {
  const playable = renditions.filter(({ Encrypt }) => !Encrypt)
  return definitions.map(name => playable.find(({ Definition }) => Definition === name)).find(Boolean) ?? playable[0]
}

const escape = (text: string) => encodeURIComponent(text).replace(/[!'()*]/g, char => `%${char.charCodeAt(0).toString(16).toUpperCase()}`)

/** Proves that a query comes from whoever holds the secret, in the way that the cloud's services ask for. */
export function signQuery(query: Record<string, string>, secret: string): string {
  const text = Object.keys(query).sort().map(name => `${escape(name)}=${escape(query[name]!)}`).join('&')
  return Base64.stringify(HmacSHA1(`GET&%2F&${escape(text)}`, `${secret}&`))
}

/** The address at which a video can be played now. */
export async function getPlayUrl({ vid, accessKeyId, accessKeySecret, securityToken, domainRegion }: PlayCredentials): Promise<string> {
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
  // the secret's holder is asked, whatever a reply calls its region
  const url = config.videoServiceUrl.replace('{region}', domainRegion.replace(/[^\w-]/g, ''))
  const result = await request({ method: 'GET', url, data: { ...query, Signature: signQuery(query, accessKeySecret) } })
  const rendition = chooseRendition(result.data.PlayInfoList?.PlayInfo ?? [])
  if (!rendition)
    throw new HttpFailure(result)
  // a secure page loads nothing else, nor do phones
  return location.protocol === 'http:' ? rendition.PlayURL : rendition.PlayURL.replace(/^http:/, 'https:')
}
