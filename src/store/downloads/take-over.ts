import type { DownloadTable, NewRow } from './sqlite'
import type { DownInfo } from './types'
import type { Id } from '@/common/contents'
import type { LegacyDownload } from '@/store'
import { isSame } from '@/common/contents'
import { listOf } from '@/common/reply'
import { insertion } from './sqlite'
import { status } from './types'

/** Names a lesson of a course to the server: by its album, if it belongs to one. */
export interface MaterialKey { courseId: Id, conId: Id, conType: 3 | 5 | 6 | 7 }

export interface Material extends MaterialKey {
  /** The course's. */
  title: string
  photo: string
  endtime: string
  materialId: Id
  unionId: Id
}

const hasAlbum = ({ unionId }: LegacyDownload) => Boolean(unionId) && unionId !== 'null'

export function keyOf(record: LegacyDownload): MaterialKey {
  const { courseId, type, unionId, videoAudioId } = record
  return hasAlbum(record)
    ? { courseId, conId: unionId, conType: type === 1 ? 7 : 6 }
    : { courseId, conId: videoAudioId, conType: type === 1 ? 3 : 5 }
}

function toRow(record: LegacyDownload, material: Material, userId: string): NewRow {
  const isAlbum = hasAlbum(record)
  const { type, title, id, name, duration = '', photo = '' } = record
  return {
    courseId: String(material.courseId),
    courseTitle: material.title,
    unionId: String(isAlbum ? record.unionId : material.unionId ?? ''),
    videoAudioId: String(record.videoAudioId),
    type: type === 1 ? 1 : 0,
    status: status.finished,
    title,
    url: id,
    name: type === 1 ? id : name ?? '',
    duration,
    durationTime: duration,
    photo,
    userId,
    percent: 100,
    titlePhoto: material.photo,
    endTime: material.endtime,
    isDown: 1,
    materialId: String(material.materialId),
    isOld: 1,
  }
}

function isLesson(row: NewRow) {
  return (other: Pick<DownInfo, 'courseId' | 'videoAudioId' | 'type'>) =>
    isSame(row.courseId, other.courseId) && isSame(row.videoAudioId, other.videoAudioId) && row.type === other.type
}

/** The rows that the finished records become, and the records that are then done with. */
export function matchRecords(records: readonly LegacyDownload[], materials: readonly Material[], existing: readonly DownInfo[], userId: string) {
  const rows: NewRow[] = []
  const taken = records.filter((record) => {
    const key = keyOf(record)
    const material = materials.find(({ courseId, conId, conType }) => isSame(courseId, key.courseId) && isSame(conId, key.conId) && Number(conType) === key.conType)
    if (!material)
      return false
    const row = toRow(record, material, userId)
    if (![...existing, ...rows].some(isLesson(row)))
      rows.push(row)
    return true
  })
  return { rows, taken }
}

interface TakeOver {
  table: DownloadTable
  records: readonly LegacyDownload[]
  userId: string
  ask: (keys: MaterialKey[]) => Promise<Material[] | null>
}

/** Writes the finished records of earlier versions into the table, and gives those that are there now. */
export async function takeOver({ table, records, userId, ask }: TakeOver): Promise<LegacyDownload[]> {
  const finished = records.filter(({ courseId, status }) => courseId && status === 1)
  const materials = finished.length ? listOf(await ask(finished.map(keyOf))) : []
  if (!materials.length)
    return []
  const { rows, taken } = matchRecords(finished, materials, await table.selectDownInfo({ userId }), userId)
  await table.bathExecuteSql(rows.map(insertion))
  return taken
}
