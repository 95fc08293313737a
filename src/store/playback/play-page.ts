import { writeIdentifier } from '@/common/cipher'
import { formatQuery } from '@/platform/links'
import { store } from '@/store'

const toLink = (id?: number | string) => id === undefined ? id : writeIdentifier(id)

/** Tells the now-playing bar which page plays on from here. */
export function leadBack() {
  const { audioOrigin: { kind, ...origin }, playObj: { courseId, materialId, id, title }, auditionItem } = store
  if (kind === 'lesson')
    store.audioPlayHref = `/pages/listening/curriculum/curriulum-detail-video${formatQuery({ courseId, materialId, id, isCollection: true })}`
  else if (kind === 'trial')
    store.audioPlayHref = `/pages/my/account-balance/curriculum${formatQuery({ courseId, isPlay: true, videoId: auditionItem.id })}`
  else if (kind === 'download')
    store.audioPlayHref = `/pages/my/download/curriculum/play${formatQuery({ courseId, videoAudioId: id, title: auditionItem.courseTitle })}`
  else if (origin.audioType === 3)
    vueCutAudio({ title, ...origin, audioType: 3, type: origin.downType })
  else
    vueCutAudio({ audioType: 0, title, ...origin, audioId: toLink(id), courseId: toLink(courseId), materialId: toLink(materialId), conId: toLink(origin.conId) })
}

/** Tells the now-playing bar which page with an audio list plays on from here. Identifiers come as they are to stand in the address. */
export function vueCutAudio({ audioType, ...ids }: { audioType: number, [id: string]: any }) {
  const { audioId, title, prAudioId, isSpecialId, isPlayDown, courseId, materialId, conId, conType, videoAudioId, unionId, type } = ids
  const pages = [
    ['/pages/find/audio-detail', { audioId, title, prAudioId, isSpecialId, isPlayDown, isShare: 0 }],
    ['/pages/listening/curriculum/curriulum-detail', { courseId, materialId, title, isPlay: 1 }],
    ['/pages/play/audio/audio', { conId, conType, courseId, title }],
    ['/pages/my/download/curriculum/audio', { title, videoAudioId, unionId, courseId, type }],
  ] as const
  const page = pages[audioType]
  if (page)
    store.audioPlayHref = page[0] + formatQuery(page[1])
}
