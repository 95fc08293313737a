import type { Directory } from '@capacitor/filesystem'
import { config } from '@/config'
import { Filesystem } from './cache'
import { isIos } from './device'
import { isMissing, phonePlace } from './kept-files-phone'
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

/** Where an audio lies. */
function placeOf({ name, isOld }: OldFile) {
  const file = name.replace(/^[/\\]+/, '')
  // the path would be that of the folder with everybody's files
  if (!file)
    throw new Error('no name')
  return isOld && !isIos ? { directory: shared, path: `gh-download/${file}` } : { directory: own, path: `${config.oldDownloadFolder}/${file}` }
}

/** A film's playlist with its pieces by the names that they get now, and where these lie. */
async function readFilm({ url }: OldFile) {
  const playlist = { directory: own, path: `${filmFolder}${url}_${isIos ? 0 : 1}.m3u8` }
  const { data } = await Filesystem.readFile({ ...playlist, encoding: 'utf8' as any })
  const { text, pieces } = rewritePlaylist(String(data), `file:///${playlist.path}`)
  const places = [...pieces].map(([piece, name]) => ({ name, directory: own, path: decodeURIComponent(new URL(piece).pathname.slice(1)) }))
  return { text, playlist, places }
}

function copy({ directory, path: from }: { directory: Directory, path: string }, path: string) {
  const { directory: toDirectory, path: to } = phonePlace(path)
  return Filesystem.copy({ directory, from, toDirectory, to })
}

/** Copies it into a folder that is there, and gives its path. Rejects when it is gone or nobody may read it. */
export async function copyOldFile(file: OldFile, folder: string): Promise<string> {
  await Filesystem.mkdir({ ...phonePlace(folder), recursive: true })
  if (file.type !== 1) {
    const place = placeOf(file)
    const path = `${folder}/sound.${/\.(\w{2,4})$/.exec(place.path)?.[1] ?? 'mp3'}`
    await copy(place, path)
    return path
  }
  const { text, places } = await readFilm(file)
  for (const { name, ...place } of places)
    await copy(place, `${folder}/${name}`)
  await Filesystem.writeFile({ ...phonePlace(`${folder}/film.m3u8`), data: text, encoding: 'utf8' as any })
  return `${folder}/film.m3u8`
}

/** Some of it may be gone since an earlier try, and none of it may ever have been there. */
function passOverMissing(error: unknown) {
  if (!isMissing(error))
    throw error
}

export async function deleteOldFile(file: OldFile) {
  // the playlist goes last: it alone names the others
  const places = file.type === 1 ? await readFilm(file).then(({ places, playlist }) => [...places, playlist], passOverMissing) : [placeOf(file)]
  for (const { directory, path } of places ?? [])
    await Filesystem.deleteFile({ directory, path }).catch(passOverMissing)
}
