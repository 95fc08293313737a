import type { ComponentPublicInstance, Ref } from 'vue'
import { useTimeoutFn } from '@vueuse/core'
import { time3, today } from '@/common/time'
import { isIos } from '@/platform/device'
import { readAddress } from '@/platform/links'
import { onShow, onTabItemTap, reLaunch, usePage } from '@/platform/pages'
import { getStorage, setStorage } from '@/platform/storage'
import { store } from '.'
import { actionRewardCoin } from './coins'
import { $anchor } from './data'
import { signInRecord } from './session'

/** What a tab does for the whole app, whatever it shows itself. `moduleType` is its number in the usage records, `shell` its frame. */
export function useTabPage(moduleType: number, shell: Readonly<Ref<ComponentPublicInstance | null>>) {
  const { page } = usePage()

  // an iPhone may have dropped what it drew of a tab that was out of sight
  const { start: checkDrawn } = useTimeoutFn(() => {
    if (!shell.value?.$el.getBoundingClientRect().height)
      reLaunch(readAddress(page.url))
  }, 500, { immediate: false })

  let isDrawn = false
  onShow(() => {
    if (isIos && isDrawn)
      checkDrawn()
    isDrawn = true
    renewOpenAppCoin()
  })

  onTabItemTap(() => {
    if (store.token)
      $anchor.moduleRecord({ ...signInRecord(), dataSource: 1, moduleType, type: 0, oldId: getStorage('moduleRecordId'), startTime: time3() })
    closePopularityRecord()
  })
}

/** The coin for opening the app is asked for at launch, and again when the app is still open on another day. */
function renewOpenAppCoin() {
  if (!store.token || !store.vuex_openAppSendCoin || store.openAppSendCoinTime === today())
    return
  store.openAppSendCoinTime = today()
  actionRewardCoin({ taskType: 'first_login' })
}

/** Another tab may have left the record of a list open. */
function closePopularityRecord() {
  const oldPopularityId = getStorage('popularityRecordId')
  if (!oldPopularityId)
    return
  setStorage('popularityRecordId', null)
  $anchor.popularityRecord({ oldPopularityId, endTime: time3(), type: 1 })
}
