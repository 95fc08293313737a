import type { LegacyDownload } from '@/store'
import { isSame } from '@/common/contents'
import { server } from '@/common/server'
import { toast } from '@/platform/dialogs'
import { store } from '@/store'
import { deleteRows, deleteStorageSync, download, settleOld } from '@/store/downloads'

/** What the learner has downloaded of an album with the older pages, as the server knows it. */
export function getOldDownloads(unionId?: string) {
  return server.getTwoUserDownloadList({ token: store.token, deviceId: store.vuex_uuid, unionId })
}

/** Deletes downloads of the older pages from this phone, and then from the server's list. */
export async function deleteOldDownloads(items: readonly LegacyDownload[]) {
  const own = new Map(store.downDataAll.map(record => [record.fileName, record]))
  // the server's copy stands for a record that has left the older list
  const list = items.map(item => ({ ...own.get(item.fileName) ?? item, isDel: 1 }))
  deleteStorageSync(list)
  await settleOld()
  const moved = download.downloadListNew.filter(row => row.isOld && list.some(({ videoAudioId, type }) => isSame(row.videoAudioId, videoAudioId) && row.type === type))
  if (!await deleteRows(moved))
    return
  await server.dealUserDownload({ list, token: store.token, dealType: 2 })
  toast('删除成功')
}
