import type { Directory } from '@capacitor/filesystem'
import { Capacitor } from '@capacitor/core'
import { config } from '@/config'
import { Filesystem } from './cache'
import { isIos, isPhoneApp } from './device'

/** Where earlier versions of the app kept the audio that they downloaded. */
const [directory, folder] = isIos ? ['DOCUMENTS', config.oldDownloadFolder] : ['EXTERNAL_STORAGE', 'gh-download']

/** The address at which a player finds such an audio; empty without a name. A browser looks for it beside the app. */
export async function buildLocalAudioUrl(name = ''): Promise<string> {
  const file = name.replace(/^[/\\]+/, '')
  if (!file || !isPhoneApp)
    return file && `/${folder}/${file}`
  const { uri } = await Filesystem.getUri({ directory: directory as Directory, path: `${folder}/${file}` })
  return Capacitor.convertFileSrc(uri)
}
