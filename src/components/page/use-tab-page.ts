import type { ComponentPublicInstance, Ref } from 'vue'
import { useTimeoutFn } from '@vueuse/core'
import { time3 } from '@/common/time'
import { isIos } from '@/platform/device'
import { readAddress } from '@/platform/links'
import { onShowAgain, onTabItemTap, reLaunch, usePage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '@/store'
import { signInRecord } from '@/store/account/session'
import { $anchor } from '@/store/data'
import { openAppSendCoin } from '@/store/launch'
import { onAppReturn } from './on-app-return'

/** What every tab does besides showing its content. `moduleType` is its number in the usage records, `shell` its `PageShell`. */
export function useTabPage(moduleType: number, shell: Readonly<Ref<ComponentPublicInstance | null>>) {
  const { page } = usePage()

  // an iPhone may drop the rendering of a tab in the background: if it has no height, load it again
  const { start: checkDrawn } = useTimeoutFn(() => {
    if (!shell.value?.$el.getBoundingClientRect().height)
      reLaunch(readAddress(page.url))
  }, 500, { immediate: false })

  function showAgain() {
    if (isIos)
      checkDrawn()
    // the day may be another, or the first request lost
    openAppSendCoin()
  }
  onShowAgain(showAgain)
  // the app may have been in the background overnight
  onAppReturn(showAgain)

  onTabItemTap(() => {
    if (store.token)
      $anchor.moduleRecord({ ...signInRecord(), dataSource: 1, moduleType, type: 0, oldId: getStorage('moduleRecordId'), startTime: time3() })
    closePopularityRecord()
  })
}

/** Closes the usage record of a list that another tab may have left open. */
function closePopularityRecord() {
  const oldPopularityId = getStorage('popularityRecordId')
  if (!oldPopularityId)
    return
  setStorage('popularityRecordId', null)
  $anchor.popularityRecord({ oldPopularityId, endTime: time3(), type: 1 })
}
