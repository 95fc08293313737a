import type { OldAudio, OldFilm } from './operations'
import type { Id } from '@/common/contents'
import type { LegacyDownload } from '@/store'
import { computed, reactive, ref } from 'vue'
import { isSame } from '@/common/contents'
import { listOf } from '@/common/reply'
import { server } from '@/common/server'
import { oneAtATime } from '@/common/taps'
import { time3 } from '@/common/time'
import { toProgress } from '@/components/download/state'
import { useSelection } from '@/components/download/use-selection'
import { useLoad } from '@/components/page/use-load'
import { toast } from '@/platform/dialogs'
import { store } from '@/store'
import { addOldDownloads, DOWN_INIT, download, status } from '@/store/downloads'
import { learner } from '@/store/learning/records'

/** Lessons are shown in blocks of this many. */
const blockSize = 50

interface Lesson extends Omit<OldAudio & OldFilm, 'audioId' | 'videoId' | 'unionId'> {
  id: Id
  /** The lesson's name in both lists of downloads, the server's and this phone's. It stays when sending them has to be tried again. */
  fileName: string
}

function toLesson(id: Id, albumId: Id | undefined, about: OldAudio | OldFilm): Lesson {
  return { ...about, id, albumId, fileName: crypto.randomUUID().replaceAll('-', '').slice(0, 20) }
}

/** Lets a learner choose many audios (0) or films (1) of a course at once, for the older list of downloads. */
export function useOldPicker(type: 0 | 1, courseId = '', parentTitle?: string) {
  // what an earlier run has finished leaves the older list now, so that what comes meanwhile stays
  DOWN_INIT()

  const list = useLoad(async () => {
    const asked = { courseId, token: store.token }
    const ranges = listOf(await server.lecturesGetDownloadSelectedList({ ...asked, selectedSize: blockSize, selectedType: type + 1 }))
    if (!ranges.length)
      return { ranges, total: 0, lessons: [] }
    const page = { ...asked, pageNo: 1, pageSize: 999 }
    if (type) {
      const { total = 0, records } = await server.courseVideosDownload(page) ?? {}
      return { ranges, total, lessons: listOf(records).map(film => toLesson(film.videoId, film.unionId, film)) }
    }
    const { total = 0, records } = await server.courseAudiosDownload(page) ?? {}
    return { ranges, total, lessons: listOf(records).map(audio => toLesson(audio.audioId, audio.albumId, audio)) }
  })

  const range = ref(0)
  const block = computed(() => {
    const { ranges, lessons } = list.data ?? { ranges: [], lessons: [] }
    const start = ((ranges[range.value]?.pageNo ?? 1) - 1) * blockSize
    return lessons.slice(start, start + blockSize)
  })

  const records = computed(() => new Map(store.downDataAll
    .filter(record => record.type === type && isSame(record.courseId, courseId))
    .map(record => [String(record.videoAudioId), record])))
  const recordOf = (id: Id) => records.value.get(String(id))
  /** What has moved to the table since. */
  const moved = computed(() => new Map(download.downloadListNew
    .filter(row => row.isOld && row.type === type && isSame(row.courseId, courseId))
    .map(row => [row.videoAudioId, row])))
  function find({ id }: Lesson) {
    const record = recordOf(id)
    return record ? toProgress(record) : moved.value.get(String(id))
  }
  /** The lesson is not among the downloads yet, or did not arrive. */
  const isOpen = (lesson: Lesson) => [undefined, status.failed].includes(find(lesson)?.status as typeof status.failed)

  const { clear, ...selection } = useSelection(() => block.value.filter(isOpen), ({ id }) => id)
  const size = computed(() => selection.chosen.value.reduce((sum, { fileSize }) => sum + (Number(fileSize) || 0), 0))

  function paging(index: number) {
    range.value = index
    clear()
  }

  function toRecord({ id, albumId, title, url, duration, logo, fileName }: Lesson): LegacyDownload {
    return {
      courseId,
      unionId: Number(albumId) ? albumId! : '',
      videoAudioId: id,
      type,
      status: 0,
      state: 0,
      deviceId: store.vuex_uuid,
      title,
      fileName: recordOf(id)?.fileName ?? fileName,
      isDel: 0,
      parentTitle,
      isEdit: 0,
      id: url,
      progress: 0,
      url: '',
      isActive: 0,
      ...type === 0 && { name: url?.split('/').at(-1), duration, photo: logo },
    }
  }

  /** Counts what is chosen. The server's ids for it go into the records, where they come. */
  async function downloadRecord(lessons: Lesson[], records: LegacyDownload[]) {
    const about = { courseId, ...learner(), clickDownloadTime: time3() }
    const reply = await server.downloadRecord({ type: 1, downloadRecordList: lessons.map(({ id, albumId }) => ({ conId: id, albumId, ...about })) }, { says: 'nothing' }).catch(() => null)
    const given = listOf(reply?.downloadRecordList).reverse()
    for (const record of records) {
      const index = given.findIndex(({ conId }) => isSame(conId, record.videoAudioId))
      if (index >= 0)
        record.downloadId = given.splice(index, 1)[0]!.downloadId
    }
  }

  const downloadChosen = oneAtATime(async () => {
    const lessons = selection.inOrderOfChoice()
    if (!lessons.length)
      return toast('请选择要下载的内容')
    if (!store.token)
      return store.askSignIn()
    const { userId } = learner()
    const batch = lessons.map(toRecord)
    await downloadRecord(lessons, batch)
    await server.dealUserDownload({ list: batch, token: store.token, dealType: 0, unionId: '', courseId, deviceId: store.vuex_uuid })
    // somebody else may use the phone by now
    if (userId !== learner().userId)
      return
    toast('已加入下载队列')
    // what was ticked meanwhile stays
    lessons.filter(selection.isChosen).forEach(selection.toggle)
    for (const { videoAudioId, id } of batch) {
      const failed = recordOf(videoAudioId)
      // the address may have run out, and the lesson has a new one
      if (failed)
        failed.id = id
    }
    // what failed is tried again with them
    addOldDownloads(batch.filter(({ videoAudioId }) => !recordOf(videoAudioId)))
  })

  return reactive({ type, list, range, block, find, isOpen, ...selection, size, paging, download: downloadChosen })
}

export type OldPicker = ReturnType<typeof useOldPicker>
