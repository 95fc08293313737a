import type { Directory } from '@capacitor/filesystem'
import { config } from '@/config'
import { Filesystem } from './cache'
import { isIos } from './device'
import { phonePlace } from './kept-files-phone'
import { rewritePlaylist } from './kept-playlist'

// What earlier versions of the app have downloaded on this phone is copied to where the app looks for it now.

interface OldFile {
  /** 0 an audio, 1 a film. */
  type: number
  /** An audio's file. */
  name: string
  /** A film's id at the video service, after which its playlist is named. */
  url: string
  /** 1 when the oldest versions have downloaded it. On Android, they used the phone's shared folder, which it has to allow. */
  isOld: number
}

const own = 'DATA' as Directory
const shared = 'EXTERNAL_STORAGE' as Directory
const filmFolder = config.oldDownloadFolder.split('/').slice(0, -1).map(name => `${name}/`).join('')

function copy(directory: Directory, from: string, path: string) {
  const { directory: toDirectory, path: to } = phonePlace(path)
  return Filesystem.copy({ directory, from, toDirectory, to })
}

/** Copies it into a folder that is there, and gives its path. Rejects when it is gone or nobody may read it. */
export async function copyOldFile({ type, name, url, isOld }: OldFile, folder: string): Promise<string> {
  await Filesystem.mkdir({ ...phonePlace(folder), recursive: true })
  if (type !== 1) {
    const file = name.replace(/^[/\\]+/, '')
    const path = `${folder}/sound.${/\.(\w{2,4})$/.exec(file)?.[1] ?? 'mp3'}`
    await (isOld && !isIos ? copy(shared, `gh-download/${file}`, path) : copy(own, `${config.oldDownloadFolder}/${file}`, path))
    return path
  }
  const playlist = { directory: own, path: `${filmFolder}${url}_${isIos ? 0 : 1}.m3u8` }
  const { data } = await Filesystem.readFile({ ...playlist, encoding: 'utf8' as any })
  const { text, pieces } = rewritePlaylist(String(data), `file:///${playlist.path}`)
  for (const [piece, name] of pieces)
    await copy(own, decodeURIComponent(new URL(piece).pathname.slice(1)), `${folder}/${name}`)
  await Filesystem.writeFile({ ...phonePlace(`${folder}/film.m3u8`), data: text, encoding: 'utf8' as any })
  return `${folder}/film.m3u8`
}
