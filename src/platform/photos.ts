import type { MediaPlugin } from '@capacitor-community/media'
import { registerPlugin } from '@capacitor/core'
import { isIos, isPhoneApp } from './device'
import { toast } from './dialogs'

export type PhotoSource = 'camera' | 'album'

/** Lets the learner take or choose a picture. Undefined when they cancel. */
export async function pickPhoto(source: PhotoSource): Promise<Blob | undefined> {
  if (!isPhoneApp)
    return pickFile(source)
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  const photo = await Camera.getPhoto({
    resultType: CameraResultType.Uri,
    source: source === 'camera' ? CameraSource.Camera : CameraSource.Photos,
  }).catch(() => undefined)
  return photo?.webPath ? (await fetch(photo.webPath)).blob() : undefined
}

function pickFile(source: PhotoSource): Promise<Blob | undefined> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    if (source === 'camera')
      input.capture = 'environment'
    input.onchange = () => resolve(input.files?.[0])
    input.oncancel = () => resolve(undefined)
    input.click()
  })
}

const longestSide = 800

/** Makes a picture small enough to upload. Rejects if the file is not a picture. */
export async function shrinkPhoto(photo: Blob): Promise<Blob> {
  const picture = await createImageBitmap(photo)
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return new Promise((resolve, reject) =>
    canvas.toBlob(small => small ? resolve(small) : reject(new Error('picture too large')), 'image/png'))
}

const Media = registerPlugin<MediaPlugin>('Media')

/** Saves a picture from the web to the phone's album. A browser downloads it. */
async function savePicture(address: string) {
  if (isPhoneApp) {
    await Media.savePhoto({ path: address, albumIdentifier: isIos ? undefined : await openAlbum('青穹中医') })
    return
  }
  const reply = await fetch(address)
  if (!reply.ok)
    throw new Error(`no picture: ${reply.status}`)
  const link = document.createElement('a')
  link.href = URL.createObjectURL(await reply.blob())
  link.download = address.split('/').at(-1)!
  link.click()
  URL.revokeObjectURL(link.href)
}

/** Saves a picture for the learner, and tells them how it went. */
export async function keepPicture(address: string) {
  await savePicture(address).then(() => toast('保存到相册成功'), ({ code }) =>
    toast(code === 'accessDenied' && !isIos ? '请在设置中开启存储空间权限' : '保存到相册失败'))
}

/** On Android, pictures go to an album with the app's name. */
async function openAlbum(name: string) {
  // fails when the album already exists; who does not allow it is not asked a second time
  await Media.createAlbum({ name }).catch((failure) => {
    if (failure.code === 'accessDenied')
      throw failure
  })
  return `${(await Media.getAlbumsPath()).path}/${name}`
}
